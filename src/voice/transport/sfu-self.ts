import type { AudioMiddleware, SfuMeeting } from './meeting.ts'
import { Emitter } from './emitter.ts'
import type { ShareTracks } from './participants.ts'

export type LeaveState = 'left' | 'failed' | 'kicked'

export type SelfEvents = {
  readonly audioUpdate: { readonly audioEnabled: boolean }
  readonly listeningUpdate: { readonly listening: boolean }
  readonly videoUpdate: { readonly videoEnabled: boolean }
  readonly screenShareUpdate: { readonly screenShareEnabled: boolean }
  readonly deviceUpdate: { readonly device: MediaDeviceInfo }
  /** The last event. */
  readonly roomLeft: { readonly state: LeaveState; readonly error?: unknown }
}

type Producer = { readonly kind: 'audio'; readonly getStats: () => Promise<RTCStatsReport> }

/** Oneself in the call. */
export class SfuSelf extends Emitter<SelfEvents> {
  readonly customParticipantId: string
  readonly name: string
  readonly client: SfuMeeting

  audioEnabled = false
  /** No microphone could be opened. */
  listening = false
  videoEnabled = false
  videoTrack?: MediaStreamTrack
  screenShareEnabled = false
  screenShareTracks: ShareTracks = {}
  /** The session on the voice server; empty until it is known. */
  peerId = ''
  producers: readonly Producer[] = []
  /** What the microphone's sound goes through, in order. */
  middlewares: readonly AudioMiddleware[] = []
  /** The chosen microphone. */
  device?: MediaDeviceInfo
  speaker?: MediaDeviceInfo
  /** What the browser does to the microphone's sound, from the next time that it is opened. */
  processing: MediaTrackConstraints = {}
  /** The microphone before any middleware. */
  rawAudioTrack?: MediaStreamTrack

  constructor(user: { readonly id: string; readonly name: string }, client: SfuMeeting) {
    super()
    this.customParticipantId = user.id
    this.name = user.name
    this.client = client
  }

  enableAudio = () => this.client.setMic(true)
  disableAudio = () => this.client.setMic(false)
  turnOnMicrophone = () => this.client.unlisten()
  enableVideo = () => this.client.setCamera(true)
  disableVideo = () => this.client.setCamera(false)
  enableScreenShare = () => this.client.setShare(true)
  disableScreenShare = () => this.client.setShare(false)

  getAudioDevices = () => devicesOf('audioinput')
  getSpeakerDevices = () => devicesOf('audiooutput')
  getCurrentDevices = () => ({ audio: this.device, speaker: this.speaker, video: undefined })

  async setDevice(device: MediaDeviceInfo): Promise<void> {
    if (device.kind === 'audiooutput') this.speaker = device
    else {
      this.device = device
      await this.client.rebuild(true)
    }
    this.emit('deviceUpdate', { device })
  }

  /** Puts the middleware behind the others, or before them. If it fails, the microphone goes on without it. */
  async addAudioMiddleware(
    middleware: AudioMiddleware,
    place: 'last' | 'first' = 'last',
  ): Promise<{ success: boolean; message?: string }> {
    this.middlewares = place === 'last' ? [...this.middlewares, middleware] : [middleware, ...this.middlewares]
    try {
      await this.client.rebuild()
      return { success: true }
    } catch (error) {
      this.middlewares = this.middlewares.filter(one => one !== middleware)
      await this.client
        .rebuild()
        .catch((again: unknown) => console.warn('[voice] rebuild without the failed middleware', again))
      return { success: false, message: String(error) }
    }
  }

  async removeAudioMiddleware(middleware: AudioMiddleware): Promise<void> {
    if (!this.middlewares.includes(middleware)) return
    this.middlewares = this.middlewares.filter(one => one !== middleware)
    await this.client.rebuild()
  }
}

const devicesOf = async (kind: MediaDeviceKind) =>
  (await navigator.mediaDevices.enumerateDevices()).filter(device => device.kind === kind)
