import { goBack, openPage, pageStack, readUrl } from '@/host'

type OpenPage = ReturnType<typeof pageStack>[number]

export interface Ways {
  /** whether the page that is open shows what is wanted */
  isRight?: (page: OpenPage) => boolean
  /** whether the user comes back to a page that lies above it now */
  keeps?: (page: OpenPage) => boolean
  /** nobody needs to come back to the page on top: a new one takes its place */
  instead?: boolean
}

/**
 * Brings a page to the top that is open once at most. The way back to it closes what lies above; where something has to
 * stay there, or the open one is about something else, a new one takes its place on top.
 */
export function showOnly(url: string, { isRight = () => true, keeps, instead }: Ways = {}) {
  const stack = pageStack()
  const at = stack.findLastIndex(({ route }) => route === readUrl(url).route)
  if (at < 0) return openPage(url, { instead: instead ? stack.slice(-1) : [] })
  const above = stack.slice(at + 1)
  const closing = above.filter((page) => !page.isUnsaved && !keeps?.(page))
  if (closing.length === above.length && isRight(stack[at]!)) return goBack(above.length)
  return openPage(url, { instead: [stack[at]!, ...closing] })
}
