interface Recording {
  /** Ends it and gives what was recorded, under the ending that its format has. */
  stop(): Promise<File>
}

const formats = {
  video: { 'video/mp4': 'mp4', 'video/webm': 'webm' },
  audio: { 'audio/mp4': 'm4a', 'audio/webm': 'webm', 'audio/ogg': 'ogg' },
}

/** Records what a camera or a microphone gives, in the browser's own format. */
export function record(stream: MediaStream, kind: keyof typeof formats): Recording {
  const known = Object.entries(formats[kind]).find(([type]) => MediaRecorder.isTypeSupported(type))
  const [type, ending] = known ?? ['', 'webm']
  const recorder = new MediaRecorder(stream, { mimeType: type })
  const parts: Blob[] = []
  const ended = new Promise<void>((done, fail) => {
    recorder.ondataavailable = ({ data }) => parts.push(data)
    recorder.onstop = () => done()
    recorder.onerror = fail
  })
  recorder.start()
  return {
    async stop() {
      if (recorder.state !== 'inactive') recorder.stop()
      await ended
      return new File(parts, `${kind}-${Date.now()}.${ending}`, { type })
    },
  }
}
