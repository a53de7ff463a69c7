import { session } from '@/base/session'

const tasks = new Set<() => void>()
let frame = 0
let timer: ReturnType<typeof setTimeout> | undefined

/** Hidden windows draw no frames; their state follows all the same. */
const LONGEST_WAIT = 50

/** Runs the task before the next frame is drawn: once, however often it is asked for until then. */
export function beforeFrame(task: () => void) {
  if (!tasks.size) {
    frame = requestAnimationFrame(runTasks)
    timer = setTimeout(runTasks, LONGEST_WAIT)
  }
  tasks.add(task)
}

function dropTasks() {
  cancelAnimationFrame(frame)
  clearTimeout(timer)
  tasks.clear()
}

function runTasks() {
  const due = [...tasks]
  dropTasks()
  for (const task of due) task()
}

session.attach({ end: dropTasks })
