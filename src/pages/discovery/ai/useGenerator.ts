import { ref, type ShallowRef, shallowRef } from 'vue'
import { aichat } from '@/api/aichat'
import { session } from '@/base/session'
import { getStorageItem, setStorageItem } from '@/base/storage'
import { useSubmit } from '@/components/forms/useSubmit'
import { timeText } from '@/components/timeAgo'
import { confirm, toast } from '@/host'

interface Made {
  /** 2027-03-07 09:05:12 */
  time: string
}

declare global {
  interface StorageItems {
    couplets_history: Couplets[]
    blessing_history: Blessing[]
    joke_history: Joke[]
    redPacketHistory: RedPacket[]
  }
}

export interface Couplets extends Made {
  keyword: string
  first: string
  second: string
  horizontal: string
}

interface Blessing extends Made {
  occasion: string
  receiver: string
  content: string
}

interface Joke extends Made {
  type: string
  content: string
}

interface RedPacket extends Made {
  occasion: string
  amount: string
  content: string
}

interface Kinds {
  couplets_history: Couplets
  blessing_history: Blessing
  joke_history: Joke
  redPacketHistory: RedPacket
}

interface Request<Key extends keyof Kinds> {
  /** what the AI is asked */
  ask: string
  /** what is kept of its answer */
  read(text: string): Omit<Kinds[Key], 'time'>
}

/** What the AI has written, by its key: an answer may come when its page is closed and another one shows the list. */
const written = new Map<string, ShallowRef<unknown[]>>()
session.attach({ end: () => written.clear() })

function recordsOf<Key extends keyof Kinds>(key: Key) {
  const known = written.get(key) ?? shallowRef<unknown[]>(getStorageItem(key) ?? [])
  written.set(key, known)
  return known as ShallowRef<Kinds[Key][]>
}

/** Has the AI write something, and keeps all that it wrote, the newest first. */
export function useGenerator<Key extends keyof Kinds>(key: Key, request: () => Request<Key> | undefined) {
  type Kind = Kinds[Key]
  const records = recordsOf(key)
  /** the last answer came from the collection of the server */
  const isSample = ref(false)

  function keep(list: Kind[]) {
    records.value = list
    setStorageItem(key, list as never)
  }

  const { submit: generate, busy: loading } = useSubmit(
    async () => {
      const wanted = request()
      if (!wanted) return
      const answer = await aichat.sendMessage(wanted.ask, false)
      isSample.value = answer.isSample
      const time = timeText(Date.now())
      keep([{ ...wanted.read(answer.text.trim()), time } as Kind, ...records.value])
    },
    { failed: '生成失败' },
  )

  return {
    records,
    isSample,
    loading,
    generate: () => generate(),

    async remove(record: Kind, asks = true) {
      if (asks && !(await confirm({ title: '提示', content: '确定要删除这条记录吗？' }))) return
      keep(records.value.filter((one) => one !== record))
      if (asks) toast('已删除')
    },

    async clear(question = '确定要清空所有记录吗？') {
      if (!(await confirm({ title: '提示', content: question }))) return
      keep([])
      toast('已清空')
    },
  }
}
