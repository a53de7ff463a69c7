import { type Component, shallowReactive } from 'vue'

/** Something that lies over a page. */
interface Lying {
  /** the page that was on top then */
  over: object | undefined
}

interface Question extends Lying {
  title: string
  content: string
  confirmText: string
  cancelText: string
  showCancel: boolean
  danger: boolean
  bySystem: boolean
  answer(yes: boolean): void
}

interface Choice extends Lying {
  title: string
  items: string[]
  answer(index: number): void
}

/** A full-screen view of the phone's own, such as its camera. */
export interface Overlay extends Lying {
  key: symbol
  label: string
  view: Component
  props: object
  /** what the phone's back does there, when it doesn't end the view at once */
  back?: () => void
  end(answer?: any): void
}

/** Something that the user waits for. */
interface Wait extends Lying {
  text: string
  /** They have had enough of it. */
  signal: AbortSignal
  stop(): void
  end(): void
}

/** What the phone says to the user over the page. */
export const dialogs = shallowReactive({
  /** the one on top */
  page: undefined as object | undefined,
  toast: undefined as { key: symbol; text: string; icon: 'none' | 'success' | 'error' } | undefined,
  waits: [] as Wait[],
  questions: [] as Question[],
  choice: undefined as Choice | undefined,
  /** bottom to top */
  overlays: [] as Overlay[],
})

let fading: ReturnType<typeof setTimeout> | undefined

interface ToastOptions {
  icon?: 'none' | 'success' | 'error'
  duration?: number
}

/** An empty text shows nothing. */
export function toast(text: string, { icon = 'none', duration = 2000 }: ToastOptions = {}) {
  if (!text) return
  dialogs.toast = { key: Symbol(), text, icon }
  clearTimeout(fading)
  fading = setTimeout(() => (dialogs.toast = undefined), duration)
}

interface ConfirmOptions {
  title?: string
  content: string
  confirmText?: string
  cancelText?: string
  showCancel?: boolean
  /** saying yes destroys something */
  danger?: boolean
  /** the phone asks, whoever uses the app */
  bySystem?: boolean
}

/** Questions asked at the same time are put one after the other. */
export function confirm(options: ConfirmOptions): Promise<boolean> {
  return new Promise((done) => {
    const question: Question = {
      title: '',
      confirmText: '确定',
      cancelText: '取消',
      showCancel: true,
      danger: false,
      bySystem: false,
      over: dialogs.page,
      ...options,
      answer(yes) {
        dialogs.questions = dialogs.questions.filter((other) => other !== question)
        done(yes)
      },
    }
    dialogs.questions = [...dialogs.questions, question]
  })
}

/** The index of the chosen item, -1 when the user chooses none. */
export function chooseAction(items: string[], title = ''): Promise<number> {
  dialogs.choice?.answer(-1)
  return new Promise((done) => {
    dialogs.choice = {
      title,
      items,
      over: dialogs.page,
      answer(index) {
        dialogs.choice = undefined
        done(index)
      },
    }
  })
}

/** Has the user wait, on the page on top unless told otherwise, until what comes back is ended. */
export function showLoading(text: string, over = dialogs.page): Wait {
  const patience = new AbortController()
  const wait: Wait = {
    text,
    over,
    signal: patience.signal,
    stop() {
      patience.abort()
      wait.end()
    },
    end() {
      dialogs.waits = dialogs.waits.filter((other) => other !== wait)
    },
  }
  dialogs.waits = [...dialogs.waits, wait]
  return wait
}

/** What the user waits for on the page on top. */
export const waiting = () => dialogs.waits.findLast((wait) => !isCovered(wait))

/** What is asked for now ends with it. Who waits may have gone to another page meanwhile, and come back. */
export const patience = () => (waiting() ?? dialogs.waits.at(-1))?.signal

export const isLoading = () => !!waiting()

/** A call, for one, can cover a page and what lies over it. */
export const isCovered = ({ over }: Lying) => over !== dialogs.page

/** What the user is asked now; the phone's own questions come on any page. */
export const openQuestion = () =>
  dialogs.questions.find((question) => question.bySystem || !isCovered(question))

/**
 * Another page is on top. What lies over a covered one waits for its page, and ends with it; but what only tells something
 * is still told.
 */
export function turnTo(page: object, closed: object[]) {
  for (const question of dialogs.questions) {
    if (!question.showCancel && closed.includes(question.over!)) question.over = page
  }
  dismissQuestions(({ over }) => closed.includes(over!))
  dialogs.page = page
}

/** Answers an open question with no, or ends what lies over the page; false when there is neither. */
export function dismissQuestion(): boolean {
  const question = openQuestion()
  if (question) question.answer(false)
  else if (dialogs.choice && !isCovered(dialogs.choice)) dialogs.choice.answer(-1)
  else {
    const overlay = dialogs.overlays.findLast((one) => !isCovered(one))
    if (!overlay) return false
    if (overlay.back) overlay.back()
    else overlay.end()
  }
  return true
}

/** Takes back what the app has asked, as if the user had said no. */
export function dismissQuestions(which: (one: Lying) => boolean = () => true) {
  const { questions, choice, overlays } = dialogs
  for (const question of questions) if (!question.bySystem && which(question)) question.answer(false)
  if (choice && which(choice)) choice.answer(-1)
  for (const overlay of overlays.toReversed()) if (which(overlay)) overlay.end()
}
