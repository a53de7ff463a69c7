import { reactive } from 'vue'
import { onConnected } from './onConnected'

/** Pictures that haven't come: they get another chance each time a lost line is back. */
const lost = new Set<HTMLImageElement>()
addEventListener('error', ({ target }) => target instanceof HTMLImageElement && lost.add(target), true)
onConnected(() => {
  const pictures = [...lost]
  lost.clear()
  for (const picture of pictures) picture.src += ''
})

/** The addresses of those that something else stands for until then. */
export function useBroken() {
  const broken = reactive(new Set<string>())
  onConnected(() => broken.clear())
  return broken
}
