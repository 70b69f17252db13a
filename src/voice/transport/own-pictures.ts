import { createQueue } from '#src/lib/in-turn.ts'
import { stopTracks } from './microphone.ts'
import { pickScreenStream } from './screen-stream.ts'
import type { SfuClient } from './sfu-client.ts'
import type { SfuSelf } from './sfu-self.ts'
import { createVideoSlots } from './video-slots.ts'

const CAMERA = { width: { ideal: 1280 }, height: { ideal: 720 }, frameRate: { ideal: 30 } }

type Tools = {
  readonly self: SfuSelf
  readonly client: () => SfuClient | undefined
  readonly isLeft: () => boolean
  readonly announce: () => void
}

/** One's own camera and shared screen. */
export function createOwnPictures({ self, client, isLeft, announce }: Tools) {
  const slots = createVideoSlots(client, announce)

  const cameraInTurn = createQueue()
  const shareInTurn = createQueue()

  async function switchCamera(on: boolean): Promise<void> {
    if (on === self.videoEnabled || isLeft()) return
    if (on) {
      const stream = await navigator.mediaDevices.getUserMedia({ video: CAMERA })
      if (isLeft()) return stopTracks(stream)
      const [track] = stream.getVideoTracks()
      if (!track) throw new Error('No camera')
      // It was unplugged. The others would go on seeing its last picture.
      track.addEventListener('ended', () => void setCamera(false))
      await slots.send('camera', track)
      self.videoTrack = track
    } else {
      slots.stop('camera')
      self.videoTrack = undefined
    }
    self.videoEnabled = on
    self.emit('videoUpdate', { videoEnabled: on })
    announce()
  }
  const setCamera = (on: boolean) => cameraInTurn(() => switchCamera(on))

  async function switchShare(on: boolean): Promise<void> {
    if (on === self.screenShareEnabled || isLeft()) return
    if (on) {
      const stream = await pickScreenStream()
      if (isLeft()) return stopTracks(stream)
      const [video] = stream.getVideoTracks()
      const [audio] = stream.getAudioTracks()
      if (!video) throw new Error('No screen')
      video.contentHint = 'detail'
      // The system has its own button that ends a share.
      video.addEventListener('ended', () => void setShare(false))
      try {
        await Promise.all([slots.send('screen', video), audio && slots.send('screenAudio', audio)])
      } catch (error) {
        stopTracks(stream)
        slots.stop('screen')
        slots.stop('screenAudio')
        throw error
      }
      self.screenShareTracks = { video, ...(audio && { audio }) }
    } else {
      slots.stop('screen')
      slots.stop('screenAudio')
      self.screenShareTracks = {}
    }
    self.screenShareEnabled = on
    self.emit('screenShareUpdate', { screenShareEnabled: on })
    announce()
  }
  const setShare = (on: boolean) => shareInTurn(() => switchShare(on))

  return { ...slots, setCamera, setShare }
}
