import { ref } from 'vue'
import { Config } from '@/base/config'
import { getStorageItem, setStorageItem } from '@/base/storage'
import { appEvents, toast } from '@/host'

declare global {
  interface AppEvents {
    privacy_agreement_changed: [yes: boolean]
  }
}

export const agreements = {
  service: `${Config.APP_SERVER}/serviceAgreement.html`,
  privacy: `${Config.APP_SERVER}/agreement.html`,
}

/** The user's consent, without which nothing is sent. */
export function useAgreement() {
  const ischecked = ref(getStorageItem('privacy_agreement') === 'true')
  /** Draws the eye to the box until it is ticked. */
  const missing = ref(false)

  function agree(yes: boolean) {
    ischecked.value = yes
    missing.value = false
    setStorageItem('privacy_agreement', String(yes))
    appEvents.emit('privacy_agreement_changed', yes)
  }

  function checkPrivacyAgreement(otherwise = '请阅读并同意用户服务协议、隐私协议') {
    if (ischecked.value) agree(true)
    else toast(otherwise)
    missing.value = !ischecked.value
    return ischecked.value
  }

  return { ischecked, missing, agree, checkPrivacyAgreement }
}
