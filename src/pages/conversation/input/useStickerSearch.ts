import { computed, onScopeDispose, ref, shallowRef, watch } from 'vue'
import { appServerApi } from '@/api'
import { errorText } from '@/base/errors'
import { logAt } from '@/base/log'
import { toast } from '@/host'

export const recommended = ['开心', '生气', '可爱', '委屈', '流泪', '惊讶']
const PAGE = 20
const PAUSE = 300

/** Finds stickers by what is typed; until then by one of the recommended words. */
export function useStickerSearch() {
  const keyword = ref('')
  const suggestion = recommended[Math.floor(Math.random() * recommended.length)]!
  const typed = computed(() => keyword.value.trim())
  const results = shallowRef<string[]>([])
  const state = ref<'loading' | 'ready' | 'failed'>('loading')
  const hasMore = ref(false)
  let page = 0
  let newest = 0
  let pause: ReturnType<typeof setTimeout> | undefined

  async function load() {
    const mine = ++newest
    const word = typed.value
    state.value = 'loading'
    try {
      const found = await appServerApi.findStickers(word || suggestion, page + 1, PAGE)
      if (mine !== newest) return
      page++
      results.value = [...results.value, ...found]
      hasMore.value = found.length === PAGE
      state.value = 'ready'
    } catch (error) {
      logAt('warn', __AT__, '表情搜索失败:', error)
      if (mine !== newest) return
      state.value = 'failed'
      if (word) toast(errorText(error, '搜索失败'))
    }
  }

  function begin() {
    page = 0
    results.value = []
    hasMore.value = false
    return load()
  }

  // Answers to what is no longer asked for change nothing.
  watch(typed, () => {
    newest++
    state.value = 'loading'
    clearTimeout(pause)
    pause = setTimeout(begin, typed.value ? PAUSE : 0)
  })
  onScopeDispose(() => {
    newest++
    clearTimeout(pause)
  })
  void load()

  return {
    keyword,
    typed,
    suggestion,
    results,
    state,
    hasMore,
    more: () => state.value === 'ready' && hasMore.value && load(),
    retry: load,
  }
}
