import { computed, watch } from 'vue'
import { callPage } from '@/app/callDesk'
import { requestCallPermissions } from '@/app/callPermissions'
import { call, refresh } from '@/app/runningCall'
import { avengineKit } from '@/cvk/av'
import { goBack, onBackPress, onShow, thisPage, toast, useLeave } from '@/host'

/** What the pages of a call have in common: a page without a call closes itself as soon as it lies on top. */
export function useCallPage() {
  const { route } = thisPage()
  const leave = useLeave()
  const session = computed(() => {
    const { session } = call
    return session && callPage(session) === `/${route}` ? session : undefined
  })
  onShow(() => {
    refresh()
    if (!session.value) leave()
  })
  watch(session, (now) => !now && leave())
  // Whoever wants to see something else makes the call small.
  onBackPress(() => !!session.value)

  return {
    session,

    async answer() {
      const { callId, audioOnly } = session.value!
      if (await requestCallPermissions(audioOnly)) avengineKit.answerCall(callId, audioOnly)
      else avengineKit.endCall(callId)
    },
    hangup: () => avengineKit.endCall(session.value!.callId),
    down2voice: () => avengineKit.downgrade2Voice(session.value!.callId),
    minimize() {
      if (avengineKit.checkOverlayPermission()) goBack()
      else toast('需要悬浮窗权限')
    },
  }
}
