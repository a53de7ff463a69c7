import { AppError } from '@/base/errors'

interface Recording {
  /** Ends it and gives what was recorded, under the ending that its format has. */
  stop(): Promise<File>
}

/** The best one first. Films are H.264 where the browser can: iPhones play no other. */
const formats = {
  video: {
    'video/mp4;codecs=avc1.64003E,mp4a.40.2': 'mp4',
    'video/mp4;codecs=avc1': 'mp4',
    'video/mp4': 'mp4',
    'video/webm': 'webm',
  },
  audio: { 'audio/mp4': 'm4a', 'audio/webm': 'webm', 'audio/ogg': 'ogg' },
}

/** The browser gives what it has so often, in milliseconds. */
const SLICE = 200
/** Whoever has had nothing for so long gets nothing. */
const PATIENCE = 10_000

/** Records what a camera or a microphone gives, in a format that the browser has. */
export function record(stream: MediaStream, kind: keyof typeof formats): Recording {
  const known = Object.entries(formats[kind]).find(([type]) => MediaRecorder.isTypeSupported(type))
  const [type, ending] = known ?? ['', 'webm']
  const recorder = new MediaRecorder(stream, { mimeType: type })
  const parts: Blob[] = []
  const ended = new Promise<void>((done, fail) => {
    recorder.onstop = () => done()
    recorder.onerror = fail
  })
  const begun = new Promise<void>((done) => {
    recorder.ondataavailable = ({ data }) => {
      parts.push(data)
      if (data.size) done()
    }
    setTimeout(done, PATIENCE)
  })
  recorder.start(SLICE)
  return {
    async stop() {
      // On a slow phone the first picture takes a while: a film that ended before it would have none.
      await Promise.race([begun, ended])
      if (recorder.state !== 'inactive') recorder.stop()
      await ended
      const file = new File(parts, `${kind}-${Date.now()}.${ending}`, { type: type.split(';')[0] })
      if (!file.size) throw new AppError(0, '没有录到内容')
      return file
    },
  }
}
