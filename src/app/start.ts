import type { Component } from 'vue'
import { Config } from '@/base/config'
import { session } from '@/base/session'
import { cvk } from '@/cvk'
import { appEvents, confirm, dismissAppNotices, dismissQuestions, reLaunch } from '@/host'
import { startPages } from '@/host/pages'
import { installImModule } from '@/native/im'
import { store } from '@/store'
import { takeCalls } from './calls'
import { guardSignedOut, launchedWith, openAddress } from './entry'
import { modals } from './modals'
import { $go2ConversationPage } from './pageHelpers'
import { placeBefore } from './placeBefore'
import { routes, SIGN_IN, tabs } from './routes'
import './unreadBadge'
import { guardNavigation } from './youthMode'

/** Everything that happens once, before the first page, in its order. */
export function startApp(load: (route: string) => Promise<Component>) {
  takeCalls(installImModule())
  cvk.init()
  if (Config.ENABLE_PTT) void startPtt()
  session.attach({ end: clearScreen })
  session.onEnded(async (_, why) => {
    reLaunch(SIGN_IN)
    // What was under way fails now, and may ask whether to try again.
    await new Promise((done) => setTimeout(done))
    clearScreen()
    if (why) void confirm({ content: why, confirmText: '知道了', showCancel: false })
  })
  appEvents.on('messageNoticeTapped', (conversation) => {
    void store.setCurrentConversation(conversation)
    $go2ConversationPage({ keeps: () => true })
  })
  const who = session.stored()
  if (who) session.begin(who)

  // After a reload the browser still knows where it was, but the app starts anew.
  const before = import.meta.env.DEV ? placeBefore() : ''
  launchedWith(before || (history.state ? '' : location.hash.slice(1)))
  startPages({
    routes,
    tabs,
    load,
    guard: (url) => guardSignedOut(url) || guardNavigation(url),
    typed: openAddress,
  })
  reLaunch('/pages/SplashPage')
}

/** Where the phone has push-to-talk. */
async function startPtt() {
  const { pttClient } = await import('@/cvk/ptt/pttClient')
  if (pttClient.isPttClientEnable()) pttClient.init()
}

/** Nobody is left to answer what was asked or to read what was told. */
function clearScreen() {
  dismissQuestions()
  dismissAppNotices()
  modals.open = []
}
