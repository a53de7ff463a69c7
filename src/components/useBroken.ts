import { reactive } from 'vue'
import { onConnected } from './onConnected'

// Pictures that haven't come get another chance each time a lost line is back.
onConnected(() => {
  const isLost = ({ src, complete, naturalWidth }: HTMLImageElement) => src && complete && !naturalWidth
  for (const picture of [...document.images].filter(isLost)) picture.src += ''
})

/** The addresses of those that something else stands for until then. */
export function useBroken() {
  const broken = reactive(new Set<string>())
  onConnected(() => broken.clear())
  return broken
}
