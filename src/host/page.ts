import { type Component, markRaw, shallowReactive } from 'vue'
import { logAt } from '@/base/log'
import type { EventChannel } from './channel'
import type { Query } from './url'

export interface TitleButton {
  /** a label, or a glyph that stands for an icon */
  text: string
  redDot?: boolean
}

/** A row of the route table. */
export interface Route {
  path: string
  title: string
  /** the page draws its own header */
  own?: boolean
  /** its place in the tab bar */
  tab?: number
  buttons?: TitleButton[]
}

type Hooks = {
  show: () => void
  renew: () => void
  hide: () => void
  unload: () => void
  back: () => boolean
  unsaved: () => boolean
  reachBottom: () => void
  pullDown: () => unknown
  titleButton: (index: number) => void
  tabTap: () => void
}

declare global {
  /**
   * What pages let the page above them do. A feature adds its own in a file of its own:
   * `declare global { interface PageOffers { loadRoles: () => Promise<void> } }`
   */
  interface PageOffers {}
}

/** An open page, from its opening until it is closed. */
export class Page {
  private static count = 0
  readonly key = ++Page.count
  readonly offers = markRaw({} as Partial<PageOffers>)
  readonly bar: { title: string; buttons: TitleButton[] }
  readonly view: { component?: Component; failed: boolean }
  readonly ready: Promise<void>
  settle!: { opened: () => void; closed: () => void }
  shown = false
  mounted = false
  /** what it shows may be out of date */
  isOld = false
  private hooks: { [Name in keyof Hooks]?: Hooks[Name][] } = {}

  constructor(
    readonly look: Route,
    readonly query: Query,
    readonly channel: EventChannel,
  ) {
    this.bar = shallowReactive({ title: look.title, buttons: look.buttons ?? [] })
    this.view = shallowReactive({ failed: false })
    this.ready = new Promise((opened, fail) => {
      this.settle = { opened, closed: () => fail({ errMsg: `${look.path} 在打开前已关闭` }) }
    })
    this.ready.catch(() => {})
  }

  get route() {
    return this.look.path
  }

  setTitle(text: string) {
    this.bar.title = text
  }

  setButton(index: number, changes: Partial<TitleButton>) {
    this.bar.buttons = this.bar.buttons.map((button, i) => (i === index ? { ...button, ...changes } : button))
  }

  /** Returns what takes the hook away again. */
  hook<Name extends keyof Hooks>(name: Name, fn: Hooks[Name]): () => void {
    const list = (this.hooks[name] ??= []) as Hooks[Name][]
    list.push(fn)
    return () => void list.splice(list.indexOf(fn), 1)
  }

  hears(name: keyof Hooks) {
    return !!this.hooks[name]?.length
  }

  /** What the hooks answer; one that fails costs the others nothing. */
  run<Name extends keyof Hooks>(name: Name, ...values: Parameters<Hooks[Name]>): unknown[] {
    return [...(this.hooks[name] ?? [])].map((fn) => this.call(name, fn, values))
  }

  /** Whoever came last is asked first, and the first who deals with it is the only one. */
  handlesBack(): boolean {
    return (this.hooks.back ?? []).toReversed().some((fn) => this.call('back', fn))
  }

  /** Something on it would be lost if it closed now. */
  get isUnsaved() {
    return this.run('unsaved').includes(true)
  }

  private call(name: string, fn: Function, values: unknown[] = []): unknown {
    try {
      return fn(...values)
    } catch (error) {
      logAt('error', __AT__, `${this.route} ${name} 出错:`, error)
    }
  }

  show() {
    if (this.shown || !this.mounted) return
    this.shown = true
    this.run('show')
    if (this.isOld) this.run('renew')
  }

  hide() {
    if (!this.shown) return
    this.shown = false
    this.run('hide')
  }
}
