import { feedbackApi } from '@/api/feedback'
import { useSubmit } from '@/components/forms/useSubmit'
import { type PostMedia, uploadMedia } from '@/components/posts/uploadMedia'
import { toast, useLeave } from '@/host'

/** Sends words and pictures to the operators and leaves the page when they are there. */
export function useFeedback(said: () => { content: string; media: PostMedia[] }, thanks: string) {
  const leave = useLeave()
  return useSubmit(
    async () => {
      const { content, media } = said()
      await feedbackApi.submitFeedback({ content, url: await uploadMedia(media) })
      toast(thanks, { icon: 'success' })
      leave()
    },
    { loading: '提交中...', failed: '提交失败，请稍后重试' },
  )
}
