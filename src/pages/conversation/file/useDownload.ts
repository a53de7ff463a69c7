import { computed, ref, shallowRef, watch } from 'vue'
import { logAt } from '@/base/log'
import type { Message } from '@/cvk'
import { downloadFile, onUnload, toast, TransportError, webAddress } from '@/host'
import { store } from '@/store'
import { downloadedFile, forgetDownload, keepDownload } from './downloads'

/** Leaving again at once downloads nothing. */
const SETTLING = 500

/** Gets a file onto the phone; the chat sees how far it has got. */
export function useDownload(url: string, name: string, message?: Message | null) {
  const state = ref<'waiting' | 'downloading' | 'paused' | 'failed' | 'ready'>('waiting')
  const percent = ref(0)
  const file = shallowRef<Blob>()
  let transfer: AbortController | undefined
  let hasLeft = false

  const id = message?.messageId ?? 0
  const listed = () => (id ? store.getDownloadingMessageStatus(id) : undefined)
  /** Another page is getting the same file. */
  const isElsewhere = ref(!!listed())

  function unlist() {
    const { downloadingMessages } = store.state.conversation
    const at = downloadingMessages.findIndex(({ messageId }) => messageId === id)
    if (at >= 0) downloadingMessages.splice(at, 1)
  }

  async function look() {
    const found = await downloadedFile(url, name)
    if (!found || state.value === 'ready') return
    file.value = found
    state.value = 'ready'
  }

  async function start() {
    if (state.value === 'downloading' || state.value === 'ready' || isElsewhere.value) return
    if (!webAddress(url)) {
      state.value = 'failed'
      return toast('文件链接无效')
    }
    const mine = (transfer = new AbortController())
    state.value = 'downloading'
    percent.value = 0
    if (id && !listed()) store.addDownloadingMessage(id)
    try {
      const arrived = await downloadFile(url, { signal: mine.signal, onProgress: tell })
      // A full phone can't keep it for later, but it can open it now.
      await keepDownload(arrived, url, name).catch((error) => logAt('warn', __AT__, '保存文件失败:', error))
      if (mine !== transfer) return
      file.value = arrived
      percent.value = 100
      state.value = 'ready'
      unlist()
      toast('下载完成', { icon: 'success', duration: 1500 })
    } catch (error) {
      if (mine !== transfer) return
      logAt('warn', __AT__, '下载失败:', error)
      state.value = 'failed'
      unlist()
      toast(failureText(error))
    }
  }

  function tell(received: number, total: number) {
    percent.value = total ? Math.round((received / total) * 100) : 0
    const entry = listed()
    if (entry) Object.assign(entry, { receivedBytes: received, totalBytes: total || 1 })
  }

  function stop() {
    transfer?.abort()
    transfer = undefined
  }

  function pause() {
    stop()
    state.value = 'paused'
  }

  /** Gets it anew after the phone has lost it. */
  async function again() {
    await forgetDownload(url, name)
    state.value = 'waiting'
    await start()
  }

  watch(listed, async (entry) => {
    if (!isElsewhere.value || entry) return
    isElsewhere.value = false
    await look()
  })

  const ready = look()
  const timer = setTimeout(async () => {
    await ready
    if (!hasLeft) await start()
  }, SETTLING)

  onUnload(() => {
    hasLeft = true
    clearTimeout(timer)
    stop()
    if (!isElsewhere.value) unlist()
  })

  return {
    state: computed(() => (isElsewhere.value && state.value === 'waiting' ? 'downloading' : state.value)),
    percent: computed(() => {
      const { receivedBytes = 0, totalBytes = 0 } = (isElsewhere.value && listed()) || {}
      return totalBytes ? Math.round((receivedBytes / totalBytes) * 100) : percent.value
    }),
    canPause: computed(() => !isElsewhere.value),
    file,
    start,
    pause,
    again,
  }
}

function failureText(error: unknown) {
  const why = error instanceof TransportError ? error.errMsg : ''
  if (/fail \d/.test(why)) return '下载失败'
  return why.includes('timeout') ? '下载超时，请重试' : '下载失败，请重试'
}
