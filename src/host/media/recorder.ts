import { keepFile } from '../files'
import { record } from './recording'

export interface VoiceRecording {
  /** false: there is no microphone, and a soft tone takes the voice's place */
  hasVoice: boolean
  /** Ends it and keeps what was recorded. */
  stop(): Promise<{ path: string; milliseconds: number }>
  /** Ends it and keeps nothing. */
  cancel(): void
}

/** Starts recording. Whoever calls has the user's permission. */
export async function recordVoice(): Promise<VoiceRecording> {
  const heard = await navigator.mediaDevices?.getUserMedia({ audio: true }).catch(() => undefined)
  const stream = heard ?? softTone()
  const release = () => stream.getTracks().forEach((track) => track.stop())
  const recording = begin()
  const start = performance.now()

  function begin() {
    try {
      return record(stream, 'audio')
    } catch (error) {
      release()
      throw error
    }
  }

  return {
    hasVoice: !!heard,
    async stop() {
      const milliseconds = performance.now() - start
      const file = await recording.stop().finally(release)
      return { path: await keepFile(file, file.name), milliseconds }
    },
    cancel() {
      release()
      recording.stop().catch(() => {})
    },
  }
}

function softTone(): MediaStream {
  const context = new AudioContext()
  const tone = new OscillatorNode(context, { frequency: 330 })
  const volume = new GainNode(context, { gain: 0.08 })
  const way = context.createMediaStreamDestination()
  tone.connect(volume).connect(way)
  tone.start()
  way.stream.getTracks()[0]!.addEventListener('ended', () => void context.close())
  return way.stream
}
