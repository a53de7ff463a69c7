import { reactive } from 'vue'
import { maskedPhone } from '@/base/maskedPhone'
import { showOverlay } from './overlays'

/** A control that the app adds to the carrier's page or to its alert. */
interface CarrierWidget {
  widgetId: string
  textContent: string
  [setting: string]: unknown
}

/** How the app wants the carrier's page to look. */
export interface CarrierLook {
  uiConfig: Record<string, any>
  privacyAlertWidgets: CarrierWidget[]
  widgets: CarrierWidget[]
}

/** What happens there. */
export interface CarrierTaps {
  shown(): void
  checked(yes: boolean): void
  signIn(): void
  alert(shown: boolean): void
  agreed(): void
  link(inAlert: boolean): void
  widget(id: string): void
  back(): void
}

/** How the page stands; its owner changes it. */
export type CarrierState = ReturnType<typeof carrierState>

export const carrierState = () =>
  reactive({
    isOpen: true,
    isChecked: false,
    isAlertOpen: false,
    isBusy: false,
    /** the agreement that is being read */
    reading: undefined as { title: string; url: string } | undefined,
  })

/** Shows the page in which a carrier vouches for the phone's number, unless it was closed before it was there. */
export async function showCarrierPage(
  number: string,
  look: CarrierLook,
  state: CarrierState,
  taps: CarrierTaps,
) {
  const view = await import('./shell/CarrierPage.vue')
  if (!state.isOpen) return
  await showOverlay(
    `本机号码一键登录 ${maskedPhone(number)}`,
    async () => view,
    { number, look, state, taps },
    () => {
      if (state.reading) state.reading = undefined
      else if (state.isAlertOpen) taps.alert(false)
      else taps.back()
    },
  )
}
