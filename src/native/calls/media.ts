import { toast } from '@/host'
import { drawnScene } from '@/host/media/drawnScene'

const ask = (wanted: MediaStreamConstraints) =>
  navigator.mediaDevices?.getUserMedia(wanted).then(
    (stream) => stream.getTracks()[0],
    () => undefined,
  )

const missing = new Set<string>()
/** Both are opened at the same time. */
const SOON = 300

/** Tells the user once what the others won't see or hear. */
function miss(what: string) {
  missing.add(what)
  if (missing.size > 1) return
  setTimeout(() => {
    toast([...missing].join('\n'), { duration: 4000 })
    missing.clear()
  }, SOON)
}

const sizes = { width: { ideal: 640 }, height: { ideal: 480 }, frameRate: { ideal: 24 } }
/** In the middle, which also small and square views show. */
const MARK = 700

/** What the camera sees; without one, a drawn and moving picture that says so. */
export async function openCamera(facingMode: 'user' | 'environment'): Promise<MediaStreamTrack> {
  const track = await ask({ video: { facingMode, ...sizes } })
  if (track) return track
  miss('没有可用的摄像头，对方看到的是模拟画面')
  return drawnScene(MARK).getTracks()[0]!
}

export async function openMicrophone(): Promise<MediaStreamTrack | undefined> {
  const track = await ask({
    audio: { echoCancellation: true, noiseSuppression: true, autoGainControl: true },
  })
  if (!track) miss('没有可用的麦克风，对方听不到你的声音')
  return track
}
