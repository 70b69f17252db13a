import type { VoiceTracks } from '#modules/voice/data.ts'
import type { Push, SfuClient } from './sfu-client.ts'
import type { PulledKind } from './track-pulls.ts'
import { VoiceJoinError } from './voice-join-error.ts'

const ENCODINGS: Record<PulledKind, RTCRtpEncodingParameters> = {
  camera: { maxBitrate: 800_000, maxFramerate: 30 },
  screen: { maxBitrate: 2_500_000, maxFramerate: 30 },
  screenAudio: {},
}

type Slot = {
  isOn: boolean
  track?: MediaStreamTrack
  name?: string
  readonly push: Push
  reject: (error: Error) => void
}

/** What is sent beside the microphone. A kind that is switched off keeps its place, and needs no new one later. */
export function createVideoSlots(client: () => SfuClient | undefined, announce: () => void) {
  const slots = new Map<PulledKind, Slot>()

  function setActive(kind: PulledKind, { push }: Slot, active: boolean) {
    push.setActive(active).catch((error: unknown) => {
      console.warn(`[sfu] couldn't ${active ? 'resume' : 'pause'} the ${kind}`, error)
    })
  }

  function begin(kind: PulledKind, track: MediaStreamTrack): Promise<void> {
    const { promise, resolve, reject } = Promise.withResolvers<void>()
    const push = client()?.push({
      track,
      encoding: { ...ENCODINGS[kind], active: true },
      onSent({ trackName }) {
        const isAgain = slot.name !== undefined
        slot.name = trackName
        if (isAgain) announce()
        resolve()
      },
      onError(error) {
        slots.delete(kind)
        slot.track?.stop()
        reject(error)
      },
    })
    if (!push) throw new VoiceJoinError('Left voice.')
    const slot: Slot = { isOn: true, track, push, reject }
    slots.set(kind, slot)
    return promise
  }

  return {
    async send(kind: PulledKind, track: MediaStreamTrack): Promise<void> {
      const slot = slots.get(kind)
      if (!slot) return begin(kind, track)
      slot.track?.stop()
      slot.track = track
      slot.isOn = true
      slot.push.replace(track)
      setActive(kind, slot, true)
    },

    stop(kind: PulledKind): void {
      const slot = slots.get(kind)
      if (!slot?.isOn) return
      slot.isOn = false
      setActive(kind, slot, false)
      slot.track?.stop()
      slot.track = undefined
    },

    /** The names under which others get what is on. */
    sending(): VoiceTracks {
      const on = [...slots].filter(([, { isOn, name }]) => isOn && name !== undefined)
      return Object.fromEntries(on.map(([kind, { name }]) => [kind, name]))
    },

    close(error: unknown): void {
      for (const { reject, push, track } of slots.values()) {
        reject(error instanceof Error ? error : new VoiceJoinError('Left voice.'))
        push.stop()
        track?.stop()
      }
      slots.clear()
    },
  }
}
