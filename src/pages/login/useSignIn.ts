import type { SignInResult } from '@/api'
import { enterApp } from '@/app/entry'
import { session } from '@/base/session'
import { setStorageItem } from '@/base/storage'
import { useSubmit } from '@/components/forms/useSubmit'
import { toast } from '@/host'
import { otherWay } from './otherWay'

declare global {
  interface StorageItems {
    last_login_time: string
  }
}

/** Takes a sign-in of any kind into the app. */
export function useSignIn() {
  return useSubmit(async (asked: () => Promise<SignInResult>) => handleLoginResult(await asked()), {
    loading: '登录中...',
  })
}

async function handleLoginResult({ userId, access_token, im_token }: SignInResult) {
  session.begin({ userId, token: access_token, imToken: im_token })
  setStorageItem('last_login_time', String(Date.now()))
  otherWay.isChosen = false
  await enterApp()
  toast('登录成功', { icon: 'success', duration: 1500 })
}
