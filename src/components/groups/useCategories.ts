import { reactive } from 'vue'
import { appServerApi } from '@/api'
import { AppError } from '@/base/errors'
import { useSubmit } from '../forms/useSubmit'

/** What groups and activities can be about, for a `WheelSheet` to choose from. */
export function useCategories(failed = '获取群分类失败') {
  async function load() {
    const { data } = await appServerApi.getAllGroupCategories()
    categories.options = (data ?? []).map(({ id, name }) => ({ text: name, value: id }))
  }

  /** Reads them first where there was no answer yet. */
  const { submit: choose } = useSubmit(
    async () => {
      if (!categories.options.length) await load()
      if (!categories.options.length) throw new AppError(0, '暂无可选分类')
      categories.isChoosing = true
    },
    { failed },
  )

  const categories = reactive({
    options: [] as { text: string; value: number }[],
    isChoosing: false,
    load,
    choose,
    nameOf: (id?: number) => categories.options.find(({ value }) => value === id)?.text,
  })
  return categories
}
