import { visitPage } from '@/host'

/** A person's or a group's link that the app was opened with, until somebody is signed in who can follow it. */
let link = /^\?(UserID|GroupID)=/.test(location.search) ? location.href : ''

/** Opens the page behind the link, once: a reload shows what the user has gone on to. */
export async function followSharedLink() {
  if (!link) return
  const { pageOfCode } = await import('./scanQrCode')
  const page = pageOfCode(link)
  link = ''
  const query = new URLSearchParams(location.search)
  for (const name of ['UserID', 'GroupID']) query.delete(name)
  history.replaceState(history.state, '', `/?${query}${location.hash}`)
  await visitPage(page).catch(() => {})
}
