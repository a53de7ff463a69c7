/** What the engine tells of the phone: it rings, stops, and the call has ended. */
export interface AvengineCallback {
  /** the session, as JSON text */
  onReceiveCall(session: string): void
  shouldStartRing(incoming: boolean): void
  shouldStopRing(): void
  didCallEnded(reason: number, value: number): void
}

/** What the engine tells of the running call. Whoever listens takes what it needs. */
export interface CallSessionCallback {
  didCallEndWithReason(reason: number): void
  didChangeState(state: number): void
  didParticipantJoined(userId: string, screenSharing: boolean): void
  didParticipantConnected(userId: string, screenSharing: boolean): void
  didParticipantLeft(userId: string, value: number, screenSharing: boolean): void
  /** These people were called and are in another call. */
  didFindBusy(userIds: string[]): void
  didChangeMode(audioOnly: boolean): void
  didChangeInitiator(userId: string): void
  didCreateLocalVideoTrack(track: string): void
  didReceiveRemoteVideoTrack(userId: string, screenSharing: boolean): void
  didVideoMuted(userId: string, muted: boolean): void
  didMuteStateChanged(userIds: string[]): void
  didChangeType(userId: string, audience: boolean, screenSharing: boolean): void
  /** from 0 to 10000; a hundred can be heard */
  didReportAudioVolume(userId: string, volume: number): void
}
