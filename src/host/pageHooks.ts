import { getCurrentInstance, inject, type InjectionKey, onBeforeMount, onScopeDispose, type Ref } from 'vue'
import type { EventChannel } from './channel'
import type { Page, TitleButton } from './page'
import { closePage, topPage } from './pages'
import type { Query } from './url'

export const pageKey: InjectionKey<Page> = Symbol('page')

/** The page in whose setup this is called, if it is. */
export const ownPage = () => (getCurrentInstance() ? inject(pageKey, undefined) : undefined)
/** That one, else the one on top. */
const pageHere = () => ownPage() ?? topPage()

export function thisPage(): Page {
  const page = pageHere()
  if (!page) throw new Error('No page is open')
  return page
}

/** What this page was told in its address; anything may be missing there. */
export const pageQuery = <Path extends keyof PageQueries>() =>
  thisPage().query as { [Name in keyof PageQueries[Path]]?: string }

/** Before the page is drawn for the first time. */
export function onLoad(fn: (query: Query) => void) {
  const { query } = thisPage()
  onBeforeMount(() => fn(query))
}

function hook(name: Parameters<Page['hook']>[0]) {
  return (fn: any) => onScopeDispose(thisPage().hook(name, fn))
}

type Hook<Fn> = (fn: Fn) => void

/** The page comes to the top, or the app to the front with the page on top. */
export const onShow: Hook<() => void> = hook('show')
export const onHide: Hook<() => void> = hook('hide')
/**
 * What the page shows may be out of date: it shows again, after what lay above it or after the app was away, or the
 * server has refused something.
 */
export const onReturn: Hook<() => unknown> = hook('renew')
/** The page is closed for good. */
export const onUnload: Hook<() => void> = hook('unload')
/** The user goes back; true says that the page has dealt with it and stays. */
export const onBackPress: Hook<() => boolean> = hook('back')
/** Tells whether the page holds what would be lost if it closed now. */
export const onAskUnsaved: Hook<() => boolean> = hook('unsaved')
/** Going back closes what is open on the page. */
export function backCloses(open: Ref<boolean>) {
  onBackPress(() => {
    const wasOpen = open.value
    open.value = false
    return wasOpen
  })
}
export const onReachBottom: Hook<() => void> = hook('reachBottom')
/** The indicator turns until the answer comes. */
export const onPullDownRefresh: Hook<() => unknown> = hook('pullDown')
export const onTitleButtonTap: Hook<(index: number) => void> = hook('titleButton')
/** The page's own tab is tapped while the page shows. */
export const onTabTap: Hook<() => void> = hook('tabTap')

/** Leads to the page that opened this one. */
export const openerChannel = (): EventChannel => thisPage().channel

/**
 * Gives what tells whether this page is the one on top. What a tap asked for takes it first, and asks it once all else is
 * there: the user may have gone on.
 */
export function useOnTop() {
  const page = pageHere()
  return () => topPage() === page
}

/** Gives what closes this page when its work is done, wherever it lies by then, and tells whether it was on top. */
export function useLeave() {
  const page = thisPage()
  const isOnTop = useOnTop()
  return () => {
    const isHere = isOnTop()
    closePage(page)
    return isHere
  }
}

/** Lets the page above call an operation of this one. */
export function offer<Name extends keyof PageOffers>(name: Name, fn: PageOffers[Name]) {
  thisPage().offers[name] = fn
}

export const setPageTitle = (text: string) => thisPage().setTitle(text)

export const setTitleButton = (index: number, changes: Partial<TitleButton>) =>
  thisPage().setButton(index, changes)
