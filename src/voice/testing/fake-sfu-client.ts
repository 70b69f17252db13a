import { vi } from 'vitest'
import type { SfuClient, SfuClientOptions } from '../transport/sfu-client.ts'

/** A voice server that takes everything at once. Tests look at `pushes` and `pulls`, and play its part. */
export function fakeSfuClient() {
  const pushes: {
    track: MediaStreamTrack
    isActive: boolean
    readonly name: string
    sentAs(sessionId: string): void
  }[] = []
  const pulls: { readonly name: string; give(track: MediaStreamTrack): void }[] = []
  let options: SfuClientOptions | undefined
  const close = vi.fn()
  const client: SfuClient = {
    push({ track, onSent }) {
      const name = `track-${pushes.length + 1}`
      const push = {
        track,
        isActive: true,
        name,
        sentAs: (sessionId: string) => onSent({ sessionId, trackName: name }),
      }
      pushes.push(push)
      queueMicrotask(() => fake.isSilent || push.sentAs('session-1'))
      return {
        replace: next => void (push.track = next),
        setActive: async active => void (push.isActive = active),
        stop() {},
      }
    },
    pull({ trackName: name }, give) {
      pulls.push({ name, give })
      return () => {}
    },
    close,
  }
  const fake = {
    pushes,
    pulls,
    close,
    /** It takes nothing any more. */
    isSilent: false,
    open(given: SfuClientOptions) {
      options = given
      return client
    },
    say: (state: RTCPeerConnectionState) => options?.onState(state),
  }
  return fake
}

/** Media devices without a device: what tests open is made by the page itself. */
export function fakeDevices() {
  const context = new AudioContext()
  const opened: MediaStreamTrack[] = []
  const open = vi.spyOn(navigator.mediaDevices, 'getUserMedia').mockImplementation(async wanted => {
    const stream = wanted?.video
      ? document.createElement('canvas').captureStream()
      : context.createMediaStreamDestination().stream
    opened.push(...stream.getTracks())
    return stream
  })
  return { open, opened }
}
