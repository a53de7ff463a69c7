import { type CarrierLook, carrierState, type CarrierState, showCarrierPage } from '@/host/carrierPage'
import { askLocalServer } from '@/host/localServer'
import { TransportError } from '@/host/http'
import { registerNativeModule } from '@/host/nativeModules'
import { phone } from '@/host/phone'

export interface CarrierResult {
  resultCode: string
  token?: string
  msg?: string
}

export interface CarrierEvent {
  resultCode: string
  result?: { isChecked?: boolean }
}

/** What the app can ask of the carrier's module. */
export interface CarrierModule {
  setAuthSDKInfo(info: string): void
  getLoginToken(
    timeout: number,
    look: CarrierLook,
    onResult: (result: CarrierResult) => void,
    onEvent: (event: CarrierEvent) => void,
    onWidget: (widget: { widgetId: string }) => void,
  ): void
  setCheckboxIsChecked(yes: boolean): void
  quitLoginPage(): void
  closePrivactAlertView(): void
}

/** Plays the carrier: it knows the number of the card that the panel has put in. */
export function installCarrierModule() {
  let open: CarrierState | undefined
  let waiting: ReturnType<typeof setTimeout> | undefined

  function close() {
    clearTimeout(waiting)
    if (open) open.isOpen = false
    open = undefined
  }

  const module: CarrierModule = {
    setAuthSDKInfo() {},

    getLoginToken(timeout, look, onResult, onEvent, onWidget) {
      close()
      const { number, answers } = phone.sim
      const fail = (resultCode: string, msg: string) => onResult({ resultCode, msg })
      if (!number) return fail('600101', '手机里没有 SIM 卡')
      if (!answers) return void (waiting = setTimeout(() => fail('600015', '运营商没有回应'), timeout))

      const page = (open = carrierState())
      const tell = (resultCode: string, result = {}) => open === page && onEvent({ resultCode, result })

      async function signIn() {
        page.isBusy = true
        try {
          const { token } = await askLocalServer('carrier/token', { method: 'POST', body: { phone: number } })
          if (open === page) onResult({ resultCode: '600000', token })
        } catch (error) {
          const noLine = error instanceof TransportError
          if (open === page) fail('600102', noLine ? '网络错误，请稍后重试' : (error as Error).message)
        } finally {
          page.isBusy = false
        }
      }

      const showing = showCarrierPage(number, look, page, {
        shown: () => onResult({ resultCode: '600001' }),
        checked(yes) {
          page.isChecked = yes
          tell('700003', { isChecked: yes })
        },
        signIn() {
          tell('700002')
          if (page.isChecked) return void signIn()
          page.isAlertOpen = true
          tell('700006')
        },
        alert(shown) {
          page.isAlertOpen = shown
          tell(shown ? '700006' : '700007')
        },
        agreed() {
          page.isAlertOpen = false
          tell('700008')
          void signIn()
        },
        link: (inAlert) => tell(inAlert ? '700009' : '700004'),
        widget: (widgetId) => onWidget({ widgetId }),
        back() {
          tell(phone.platform === 'android' ? '700011' : '700000')
          close()
        },
      })
      showing.catch(() => open === page && fail('600002', '没有加载出来，请检查网络'))
    },

    setCheckboxIsChecked(yes) {
      if (open) open.isChecked = yes
    },
    quitLoginPage: close,
    closePrivactAlertView() {
      if (open) open.isAlertOpen = false
    },
  }
  registerNativeModule('AliCloud-NirvanaPns', module)
}
