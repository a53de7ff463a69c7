/** Makes the app's tones: `npx tsx tools/sounds.ts`. The results are committed. */
import { appendFileSync, mkdirSync, writeFileSync } from 'node:fs'
import { Mp3Encoder } from '@breezystack/lamejs'

const rate = 22050

interface Note {
  /** seconds from the beginning */
  at: number
  hertz: number
  seconds: number
  /** a struck note fades away, a line tone doesn't; a hum trembles and begins softly */
  kind: 'struck' | 'line' | 'hum'
}

const strike = (at: number, hertz: number, seconds = 0.5): Note => ({ at, hertz, seconds, kind: 'struck' })
const lineTone = (at: number, seconds: number): Note => ({ at, hertz: 450, seconds, kind: 'line' })

const ring = [0, 1.5].flatMap((from) =>
  [784, 988, 1175, 988, 1319, 1175].map((hertz, i) => strike(from + i * 0.17, hertz, 0.6)),
)

/** An old song, as somebody hums it in the kitchen: pitches and beats. */
const hummed = '330 1 330 .5 392 .5 440 .5 523 .5 523 .5 440 .5 392 1 392 .5 440 .5 392 2'
const BEAT = 0.62
function hum(song: string) {
  const values = song.split(' ').map(Number)
  let at = 0.1
  return values.flatMap((hertz, i): Note[] => {
    if (i % 2) return []
    const note: Note = { at, hertz: hertz / 2, seconds: values[i + 1]! * BEAT, kind: 'hum' }
    at += note.seconds
    return [note]
  })
}

/** Names below public/static/audios. */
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
  '../../../server/seed/files/tune.mp3': { seconds: 5.5, notes: hum(hummed) },
}

function loudness(note: Note, since: number) {
  const isHum = note.kind === 'hum'
  const soft = Math.min(1, since / (isHum ? 0.07 : 0.005), (note.seconds - since) / (isHum ? 0.06 : 0.02))
  if (isHum) return soft * 0.3
  return soft * (note.kind === 'struck' ? 0.45 * Math.exp((-5 * since) / note.seconds) : 0.15)
}

function play({ seconds, notes }: { seconds: number; notes: Note[] }) {
  return Int16Array.from({ length: seconds * rate }, (_, i) => {
    let sum = 0
    for (const note of notes) {
      const since = i / rate - note.at
      if (since < 0 || since > note.seconds) continue
      const tremble = note.kind === 'hum' ? 0.35 * Math.sin((2 * Math.PI * 5.2 * i) / rate) : 0
      const turn = 2 * Math.PI * note.hertz * since + tremble
      const overtone =
        note.kind === 'line' ? 0 : 0.2 * Math.sin(2 * turn) + (tremble && 0.12 * Math.sin(3 * turn))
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
