import { type AppError, errorText } from '@/base/errors'
import { OFFLINE } from '@/cvk'
import { toast } from '@/host'
import { topPage } from '@/host/pages'

/**
 * Tells the user what didn't work. A refusal means that the page shows what is no longer so: it asks again for
 * everything, as when one comes back to it.
 */
export function sayFailure(error: unknown, otherwise?: string) {
  toast(errorText(error, otherwise))
  const { errorCode = 0 } = error as Partial<AppError>
  const page = topPage()
  // One that isn't shown, as while the app is away, does so when its user comes back.
  if (errorCode > OFFLINE && page?.shown) page.run('renew')
}
