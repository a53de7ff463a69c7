/** Makes the app's tones: `npx tsx tools/sounds.ts`. The results are committed. */
import { appendFileSync, mkdirSync, writeFileSync } from 'node:fs'
import { Mp3Encoder } from '@breezystack/lamejs'

const rate = 22050

interface Note {
  /** seconds from the beginning */
  at: number
  hertz: number
  seconds: number
  /** a struck note fades away, a line tone doesn't */
  struck: boolean
}

const strike = (at: number, hertz: number, seconds = 0.5): Note => ({ at, hertz, seconds, struck: true })
const lineTone = (at: number, seconds: number): Note => ({ at, hertz: 450, seconds, struck: false })

const ring = [0, 1.5].flatMap((from) =>
  [784, 988, 1175, 988, 1319, 1175].map((hertz, i) => strike(from + i * 0.17, hertz, 0.6)),
)

const sounds: Record<string, { seconds: number; notes: Note[] }> = {
  'get_msg_notice.mp3': { seconds: 0.6, notes: [strike(0, 1175), strike(0.11, 1568)] },
  'audido_msg_send_success.mp3': { seconds: 0.25, notes: [strike(0, 880, 0.16), strike(0.05, 1319, 0.2)] },
  'gift.mp3': {
    seconds: 1.2,
    notes: [1047, 1319, 1568, 2093].map((hertz, i) => strike(i * 0.1, hertz, 0.8)),
  },
  'incoming_call_ring.mp3': { seconds: 4, notes: ring },
  'outgoing_call_ring.mp3': { seconds: 5, notes: [lineTone(0, 1)] },
  'hang up_call_ring.MP3': {
    seconds: 1.75,
    notes: [lineTone(0, 0.35), lineTone(0.7, 0.35), lineTone(1.4, 0.35)],
  },
}

function loudness(note: Note, since: number) {
  const soft = Math.min(1, since / 0.005, (note.seconds - since) / 0.02)
  return soft * (note.struck ? 0.45 * Math.exp((-5 * since) / note.seconds) : 0.15)
}

function play({ seconds, notes }: { seconds: number; notes: Note[] }) {
  return Int16Array.from({ length: seconds * rate }, (_, i) => {
    let sum = 0
    for (const note of notes) {
      const since = i / rate - note.at
      if (since < 0 || since > note.seconds) continue
      const turn = 2 * Math.PI * note.hertz * since
      const overtone = note.struck ? 0.2 * Math.sin(2 * turn) : 0
      sum += loudness(note, since) * (Math.sin(turn) + overtone)
    }
    return Math.max(-1, Math.min(1, sum)) * 32767
  })
}

const folder = new URL('../public/static/audios/', import.meta.url)
mkdirSync(folder, { recursive: true })
for (const [name, sound] of Object.entries(sounds)) {
  const encoder = new Mp3Encoder(1, rate, 32)
  const file = new URL(name, folder)
  writeFileSync(file, encoder.encodeBuffer(play(sound)))
  appendFileSync(file, encoder.flush())
}
