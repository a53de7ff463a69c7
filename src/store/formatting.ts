import { now } from './now'

const pictures = ['bmp', 'gif', 'jpeg', 'jpg', 'png']

const fileIcons: Record<string, string[]> = {
  audio: ['mp3', 'flac', 'aac', 'm4a', 'wma'],
  video: ['mp4', 'mkv', 'avi', 'flv'],
  archive: ['zip', 'rar', 'tar', 'tar.gz'],
  word: ['doc', 'docx'],
  excel: ['xls', 'xlsx'],
  ai: ['ai'],
  apk: ['apk'],
  exe: ['exe'],
  ipa: ['ipa'],
  pdf: ['pdf'],
  ppt: ['ppt'],
  psd: ['psd'],
}

const weekdays = ['星期天', '星期一', '星期二', '星期三', '星期四', '星期五', '星期六']

const two = (value: number) => String(value).padStart(2, '0')

/** Numbers as the chat shows them; times may be 64-bit values. */
export const chatHelper = {
  humanSize(bytes: number) {
    const kilobytes = Math.round((bytes / 1024) * 10) / 10
    return bytes > 1048576 ? `${(kilobytes / 1024).toFixed(1)} M` : `${kilobytes.toFixed(1)} KB`
  },

  /** The picture's name in /static/image/filetypes/ */
  getFiletypeIcon(extension = '') {
    const ending = extension.toLowerCase().replace(/^\./, '')
    const name = Object.keys(fileIcons).find((icon) => fileIcons[icon].includes(ending))
    return `${name ?? 'unknow'}.png`
  },

  isImage(extension: string) {
    return pictures.includes(extension)
  },

  getMediaType(extension = ''): 'pic' | 'video' | 'doc' {
    const ending = extension.toLowerCase()
    return chatHelper.isImage(ending) ? 'pic' : ending === 'mp4' ? 'video' : 'doc'
  },

  weekFormat(day: number) {
    return weekdays[day] ?? weekdays[0]
  },

  /** For lists: the time of today's, the date of others */
  dateFormat(timestamp: unknown) {
    const time = Number(timestamp ?? 0)
    if (!time) return ''
    const date = new Date(time)
    if (date.toDateString() === new Date(now()).toDateString()) return chatHelper.timeFormat(time)
    return `${date.getFullYear()}/${date.getMonth() + 1}/${date.getDate()}`
  },

  /** For messages */
  timeFormat(timestamp: unknown) {
    const time = Number(timestamp ?? 0)
    if (!time) return ''
    const date = new Date(time)
    const today = new Date(now())
    const clock = `${two(date.getHours())}:${two(date.getMinutes())}`
    const day = `${two(date.getMonth() + 1)}-${two(date.getDate())}`
    if (date.getFullYear() < today.getFullYear()) return `${date.getFullYear()}-${day} ${clock}`
    const daysAgo = today.getDate() - date.getDate()
    const sameMonth = date.getFullYear() === today.getFullYear() && date.getMonth() === today.getMonth()
    if (!sameMonth || daysAgo > 7) return `${day} ${clock}`
    if (daysAgo === 0) return clock
    return `${daysAgo === 1 ? '昨天' : chatHelper.weekFormat(date.getDay())} ${clock}`
  },
}
