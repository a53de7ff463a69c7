import { session } from '@/base/session'

const tasks = new Set<() => void>()
/** set from the first task that runs between two frames until the second one */
let frame = 0
let timer: ReturnType<typeof setTimeout> | undefined

/** Hidden windows draw no frames; their state follows all the same. */
const LONGEST_WAIT = 100

/**
 * Runs the task before the next frame is drawn: once, however often it is asked for until then. What comes alone
 * is done at once, and only more of it in the same frame waits.
 */
export function beforeFrame(task: () => void) {
  tasks.add(task)
  if (frame) return
  queueMicrotask(runTasks)
  awaitFrame()
}

/** Runs the tasks with a frame between them: with thousands of friends and chats the app would stand still otherwise. */
export function oneAFrame([first, ...rest]: (() => void)[]) {
  if (!first) return
  beforeFrame(() => {
    first()
    oneAFrame(rest)
  })
}

function awaitFrame() {
  frame = requestAnimationFrame(frameBegins)
  timer = setTimeout(frameBegins, LONGEST_WAIT)
}

function frameBegins() {
  forgetFrame()
  if (!tasks.size) return
  awaitFrame()
  runTasks()
}

function forgetFrame() {
  cancelAnimationFrame(frame)
  clearTimeout(timer)
  frame = 0
}

function runTasks() {
  const due = [...tasks]
  tasks.clear()
  for (const task of due) task()
}

session.attach({
  end() {
    forgetFrame()
    tasks.clear()
  },
})
