import { computed, onMounted, onScopeDispose, ref } from 'vue'
import { appServerApi } from '@/api'
import { Config } from '@/base/config'
import { AppError } from '@/base/errors'
import { logAt } from '@/base/log'
import { session } from '@/base/session'
import { getStorageItem } from '@/base/storage'
import { nativeEvents, onLocalServer, requireNativeModule, systemInfo, toast, useOnTop } from '@/host'
import type { CarrierEvent, CarrierModule, CarrierResult } from '@/native/carrier'
import { otherWay } from './otherWay'
import { canResume } from './resume'
import { buildFullscreenAndWebviewBg } from './ui-config'
import type { useAgreement } from './useAgreement'
import { useSignIn } from './useSignIn'

const MODULE = 'AliCloud-NirvanaPns'
const TIMEOUT = 5000
const NO_CARD = '600101'
const MOST_TIMEOUTS = 3
/** The user has gone back: on an iPhone, by a button of the page, by the phone's key. */
const CLOSED = ['700000', '700010', '700011']
const pause = (time: number) => new Promise((done) => setTimeout(done, time))

let module: Promise<CarrierModule | undefined> | undefined

/** The carrier's module, where the phone has one. The local server's phones get one that plays it. */
async function findModule() {
  if (!requireNativeModule(MODULE) && onLocalServer()) {
    const { installCarrierModule } = await import('@/native/carrier')
    installCarrierModule()
  }
  const found = requireNativeModule<CarrierModule>(MODULE)
  found?.setAuthSDKInfo(Config.CARRIER_AUTH_INFO[systemInfo().platform])
  return found
}

interface SignInPage {
  agreement: Pick<ReturnType<typeof useAgreement>, 'agree' | 'checkPrivacyAgreement'> & { ischecked: boolean }
  showCodePanel(): void
}

/** Signing in with the phone's own number: the carrier's page rises over the sign-in page and vouches for it. */
export function useOneKey({ agreement, showCodePanel }: SignInPage) {
  const isOnTop = useOnTop()
  const { submit: signIn, busy } = useSignIn()
  const isThere = ref(false)
  const hasCard = ref(true)
  /** the user has asked for the carrier's page, which isn't there yet */
  const isAwaited = ref(false)
  let carrier: CarrierModule | undefined
  let sdkRetryCount = 0
  let isTouched = false
  /** with a number or another way: a new card changes nothing then */
  let isInUse = false
  /** Changes when a presentation ends: what is reported of it later counts no more. */
  let presentation = 0
  let isPresenting = false
  /** of the sign-in with the carrier's token */
  let exchange = new AbortController()

  function quit() {
    exchange.abort(new AppError(0, ''))
    presentation++
    isPresenting = isAwaited.value = false
    carrier?.quitLoginPage()
  }

  function chooseOther() {
    touch()
    isInUse = otherWay.isChosen = true
  }

  /** Whoever uses the page is not to find another one over it. */
  function touch() {
    isTouched = true
    quit()
  }

  function giveUp() {
    quit()
    otherWay.isChosen = true
    showCodePanel()
  }

  function _presentLoginController(isAsked = false) {
    if (!carrier || otherWay.isChosen || session.current || !isOnTop()) return quit()
    if (sdkRetryCount >= MOST_TIMEOUTS) {
      giveUp()
      return toast('一键登录超时，请使用手机号登录')
    }
    // The carrier's box begins unticked in any case; the page's own stands as it was left.
    agreement.ischecked = getStorageItem('privacy_agreement') === 'true'
    const mine = ++presentation
    const whileCurrent =
      <Told>(hear: (told: Told) => void) =>
      (told: Told) => {
        if (mine === presentation) hear(told)
      }

    const hearResult = whileCurrent(({ resultCode, token = '', msg = '' }: CarrierResult) => {
      // A second tap, while the first one's token signs in.
      if (busy.value) return
      if (resultCode === '600001') {
        if (session.current || !isOnTop()) return quit()
        isAwaited.value = false
        carrier!.setCheckboxIsChecked(false)
      } else if (resultCode === '600000') {
        sdkRetryCount = 0
        void loginByaliSDK(token)
      } else if (resultCode === '600015') {
        sdkRetryCount++
        setTimeout(
          whileCurrent(() => _presentLoginController(isAsked)),
          1000,
        )
      } else {
        logAt('info', __AT__, `授权页拉起失败或出错，错误码：${resultCode} ${msg}`)
        hasCard.value = resultCode !== NO_CARD
        giveUp()
        if (isAsked) toast(msg)
      }
    })

    /** A page that was called off may rise all the same. */
    function onResult(result: CarrierResult) {
      if (result.resultCode === '600001' && !isPresenting) carrier!.quitLoginPage()
      else hearResult(result)
    }

    const onEvent = whileCurrent(({ resultCode, result }: CarrierEvent) => {
      logAt('info', __AT__, '授权页事件:', resultCode)
      if (resultCode === '700002') isAsked = true
      else if (resultCode === '700003') agreement.ischecked = !!result?.isChecked
      else if (resultCode === '700008') agree(true)
      else if (CLOSED.includes(resultCode)) quit()
    })

    const onWidget = whileCurrent(({ widgetId }: { widgetId: string }) => {
      if (widgetId === 'closePrivacyAlert') carrier!.closePrivactAlertView()
      else if (widgetId === 'otherPhone') giveUp()
    })

    isPresenting = true
    carrier.getLoginToken(TIMEOUT, buildFullscreenAndWebviewBg(), onResult, onEvent, onWidget)
  }

  async function loginByaliSDK(token: string) {
    if (!agreement.checkPrivacyAgreement()) return
    exchange = new AbortController()
    const { signal } = exchange
    await signIn(async () => {
      const answer = await appServerApi.loginByaliSDK(token, signal).catch((error) => {
        signal.throwIfAborted()
        quit()
        throw error
      })
      signal.throwIfAborted()
      return answer
    })
    if (!signal.aborted) quit()
  }

  /** Both pages have a box for the same consent. */
  function agree(yes: boolean) {
    agreement.agree(yes)
    carrier?.setCheckboxIsChecked(yes)
  }

  async function backToAuthPage() {
    otherWay.isChosen = false
    isAwaited.value = true
    const mine = ++presentation
    await pause(300)
    if (mine === presentation) _presentLoginController(true)
  }

  /** By itself it comes only over a page that nobody has touched. */
  async function start() {
    if (otherWay.isChosen || isTouched) return
    const mine = ++presentation
    await pause(500)
    if (mine === presentation) _presentLoginController()
  }

  function cardChanged() {
    hasCard.value = true
    if (isInUse) return
    isTouched = otherWay.isChosen = false
    void start()
  }

  onMounted(async () => {
    if (canResume()) return
    carrier = await (module ??= findModule().catch(() => (module = undefined)))
    if (!carrier) return
    await start()
    isThere.value = true
  })
  nativeEvents.on('sim-card', cardChanged)
  onScopeDispose(() => {
    nativeEvents.off('sim-card', cardChanged)
    quit()
  })

  return {
    isThere: computed(() => isThere.value && hasCard.value),
    isAwaited,
    touch,
    chooseOther,
    agree,
    backToAuthPage,
  }
}
