import { toast } from '@/host'
import { drawnScene } from '@/host/media/drawnScene'

const ask = (wanted: MediaStreamConstraints) =>
  navigator.mediaDevices?.getUserMedia(wanted).then(
    (stream) => stream.getTracks()[0],
    () => undefined,
  )

const sizes = { width: { ideal: 640 }, height: { ideal: 480 }, frameRate: { ideal: 24 } }

/** What the camera sees; without one, a drawn and moving picture that says so. */
export async function openCamera(facingMode: 'user' | 'environment'): Promise<MediaStreamTrack> {
  const track = await ask({ video: { facingMode, ...sizes } })
  if (track) return track
  toast('没有可用的摄像头，对方看到的是模拟画面', { duration: 3000 })
  return drawnScene().getTracks()[0]!
}

export async function openMicrophone(): Promise<MediaStreamTrack | undefined> {
  const track = await ask({
    audio: { echoCancellation: true, noiseSuppression: true, autoGainControl: true },
  })
  if (!track) toast('没有可用的麦克风，对方听不到你的声音', { duration: 3000 })
  return track
}
