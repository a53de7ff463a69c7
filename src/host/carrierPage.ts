import { reactive } from 'vue'
import { showOverlay } from './overlays'

/** A control that the app adds to the carrier's page or to its alert. */
export interface CarrierWidget {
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

/** What the user does there. */
export interface CarrierTaps {
  checked(yes: boolean): void
  signIn(): void
  alert(shown: boolean): void
  agreed(): void
  link(inAlert: boolean): void
  widget(id: string): void
}

/** How the page stands; its owner changes it. */
export type CarrierState = ReturnType<typeof carrierState>

export const carrierState = () =>
  reactive({ isOpen: true, isChecked: false, isAlertOpen: false, isBusy: false })

/** Shows the page in which a carrier vouches for the phone's number. It ends when it is closed, with true by its owner. */
export const showCarrierPage = (number: string, look: CarrierLook, state: CarrierState, taps: CarrierTaps) =>
  showOverlay<true>(() => import('./shell/CarrierPage.vue'), { number, look, state, taps })
