import { type Component, shallowRef } from 'vue'
import { useSubmit } from '@/components/forms/useSubmit'

/** A view that is fetched when it is first needed; the user hears of it when it doesn't come. */
export function useLater(load: () => Promise<{ default: Component }>) {
  const view = shallowRef<Component>()
  const { submit: fetch } = useSubmit(async () => void (view.value ??= (await load()).default), {
    failed: '没有加载出来，请检查网络',
  })
  return { view, fetch }
}
