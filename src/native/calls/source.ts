/** One's own camera or microphone: open while it is on, and released when it's off. */
export class Source {
  track: MediaStreamTrack | undefined
  private isOn = false

  /** `open` gives nothing where the phone has no such thing. */
  constructor(
    private open: () => Promise<MediaStreamTrack | undefined>,
    private changed: (track?: MediaStreamTrack, before?: MediaStreamTrack) => void,
  ) {}

  async turn(on: boolean) {
    if (on === this.isOn) return
    this.isOn = on
    if (!on) return this.take(undefined)
    const track = await this.open()
    // It was turned off meanwhile, or off and on again.
    if (!this.isOn || this.track) track?.stop()
    else this.take(track)
  }

  /** Opens it anew, as another camera. */
  async renew() {
    if (!this.isOn) return
    await this.turn(false)
    await this.turn(true)
  }

  private take(track: MediaStreamTrack | undefined) {
    const before = this.track
    this.track = track
    // It was taken away. Stopping it oneself says nothing.
    if (track) track.onended = () => void this.renew()
    before?.stop()
    this.changed(track, before)
  }
}
