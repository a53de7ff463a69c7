/*
 * Builds the description of the carrier's sign-in page from the size and platform of the screen.
 * Vertical places on the page are multiples of one unit derived from the height, while the consent
 * alert has fixed sizes per platform, save its width on iOS. The result holds the settings of the
 * page, an extra button for the alert and one for the page; a tap on either is told by its
 * widgetId, so whoever handles taps depends on these ids.
 */
import { systemInfo } from '@/host'
import type { CarrierLook } from '@/host/carrierPage'
import { agreements } from './useAgreement'

const ACCENT = '#386BF6'

/** How the carrier's page shall look on this screen. */
export function buildFullscreenAndWebviewBg(): CarrierLook {
  const { platform, windowWidth: width, windowHeight: height } = systemInfo()
  const on = <T>(android: T, ios: T) => (platform === 'ios' ? ios : android)
  // A twentieth of the height left after 80, rounded down: 844 gives 764 / 20 = 38.2, so 38, and
  // down(6) is '228'.
  const unit = Math.floor((height - 80) / 20)
  // Offsets on the page itself are strings, unlike those in the alert, which are numbers.
  const down = (units: number) => String(units * unit)
  // Shared by the two buttons of the alert, which keeps them in one row. On Android the left one
  // ends at 30 + 100 = 130 and the right one runs from 170 to 270, 30 short of the alert's width
  // of 300. On iOS they end at 150 and 320.
  const answer = { width: on(100, 120), height: 40, top: on(20, 210), textSize: 17 }

  return {
    uiConfig: {
      setStatusBarStyle: '1',
      setNavHidden: 'true',
      setLogoHidden: 'true',
      setSwitchHidden: 'true',
      setBackgroundUi: { webviewPath: 'static/background_web.html' },
      setNumberUi: { top: down(6) },
      setSloganUi: { textSize: '16', top: down(7) },
      setLoginBtnUi: { top: down(9) },
      setPrivacyUi: {
        expandAuthPageCheckedScope: true,
        oneColor: ACCENT,
        twoColor: ACCENT,
        threeColor: ACCENT,
      },
      setPrivacyAlertIsNeedShow: true,
      setPrivacyAlertUi: {
        needAutoLogin: true,
        radius: [10, 10, 10, 10],
        backgroundColor: '#FFFFFF',
        width: on(300, width - 40),
        height: on(250, 270),
      },
      setPrivacyAlertMaskUi: { needShow: true, tapMaskClosed: true, color: '#000000', alpha: 0.5 },
      setPrivacyAlertTitleUi: {
        backgroundColor: '#FFFFFF',
        alignment: 1,
        text: '用户协议及隐私条款',
        textSize: on(16, 18),
        textColor: '#000000',
        top: 10,
      },
      setPrivacyAlertCloseUi: { needShow: false },
      setPrivacyAlertContentUi: {
        backgroundColor: '#FFFFFF',
        textSize: on(14, 16),
        alignment: 0,
        top: on(10, 50),
        width: 335,
        left: 40,
        height: on('400px', '200px'),
        privacyAlertOperatorColor: '#000000',
        privacyAlertBeforeText: '用户协议和隐私政策说明: \n阅读完整的',
        privacyAlertEndText:
          '了解详细内容\n(1)《隐私政策》中关于个人设备用户信息的收集和使用的说明。\n(2)《隐私政策》中与第三方SDK类服务商数据共享、相关信息收集和使用说明。',
      },
      setPrivacyAlertConfirmUi: {
        ...answer,
        text: '同意并继续',
        color: ACCENT,
        textColor: '#ffffff',
        left: on(170, 200),
      },
      setAppPrivacyOne: { title: '用户服务协议', url: agreements.service },
      setAppPrivacyTwo: { title: '隐私条款', url: agreements.privacy },
    },
    privacyAlertWidgets: [
      {
        ...answer,
        widgetId: 'closePrivacyAlert',
        type: 'Button',
        textContent: '不同意',
        textColor: '#000000',
        borderColor: ACCENT,
        backgroundColor: '#FFFFFF',
        borderWidth: 1,
        left: 30,
      },
    ],
    widgets: [
      {
        widgetId: 'otherPhone',
        type: 'Button',
        alignment: '1',
        textContent: '其他手机号登录',
        textSize: '16',
        textColor: '#2c2c2c',
        backgroundImage: 'static/image/login/other.png',
        left: '24',
        top: down(11),
        width: String(width - 48),
        height: '46',
        isClickable: true,
      },
    ],
  }
}
