import { computed, reactive, watch } from 'vue'
import { errorText } from '@/base/errors'
import { isGone } from '@/base/isGone'
import { moments } from '@/store/moments'
import { keepFresh } from '../keepFresh'

/** One post, for a page of its own: what is known of it at once, then as it is now, with all its comments. */
export function useMoment(id: number, failed = '加载动态失败') {
  const moment = computed(() => moments.get(id))
  /** What is gone can't be loaded by another try. */
  const page = reactive({ problem: '', canRetry: false })
  watch(moment, (is) => !is && Object.assign(page, { problem: '动态已不存在', canRetry: false }))
  const comments = reactive({
    state: 'ready' as 'loading' | 'ready' | 'failed',
    problem: '',
    hasMore: computed(
      () => !!moment.value && moment.value.comments.result.length < moment.value.comments.total,
    ),
    more: () => (comments.state === 'ready' && comments.hasMore ? loadComments() : undefined),
    retry: loadComments,
  })

  async function load() {
    page.problem = ''
    try {
      await moments.load(id)
    } catch (error) {
      Object.assign(page, { problem: errorText(error, failed), canRetry: !isGone(error) })
    }
  }

  async function loadComments() {
    comments.state = 'loading'
    try {
      await moments.loadComments(id)
      comments.state = 'ready'
    } catch (error) {
      Object.assign(comments, { state: 'failed', problem: errorText(error, '加载失败') })
    }
  }

  if (id) keepFresh(load)
  else page.problem = '无效的动态ID'
  return { moment, page, comments, load }
}
