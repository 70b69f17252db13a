import { onTryAgain } from '#live/try-again.ts'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { savePreferences } from '#src/host/preferences/preferences.ts'
import type { Stop } from '#src/lib/listeners.ts'
import { hear } from '../transport/emitter.ts'
import type { SfuMeeting } from '../transport/meeting.ts'
import type { VoiceClient } from '../transport/voice-client.ts'
import { sendVoiceLeaveKeepalive } from '../transport/voice-leave.ts'
import { voiceScopeId } from '../transport/voice-scope.ts'
import type { CallContext } from './call-state.ts'
import { stayInCall } from './lease.ts'
import type { VoiceTarget } from './voice-target.ts'

const LEASE_MS = 20_000

type Tools = {
  readonly call: CallContext
  readonly client: VoiceClient
  readonly target: VoiceTarget
  /** Deafening changes the microphone too, but has a sound of its own. */
  readonly justDeafened: () => boolean
  readonly openCall: () => void
}

/** Keeps the backend, the preferences and the page's state in step with one's own devices. */
export function followSelf(meeting: SfuMeeting, { call, client, target, justDeafened, openCall }: Tools): Stop {
  const { store, audio } = call
  const { self } = meeting

  const onMicrophone = ({ audioEnabled }: { readonly audioEnabled: boolean }) => {
    const { serverMuted, deafened } = store.get()
    if (audioEnabled && serverMuted) return void self.disableAudio()
    if (!justDeafened()) audio.playVoiceSound(audioEnabled ? 'unmute' : 'mute')
    if (audioEnabled) store.set({ deafened: false, selfMuted: false })
    else store.set({ selfMuted: store.get().selfMuted || !(deafened || serverMuted) })
  }
  const onShare = ({ screenShareEnabled: screenSharing }: { readonly screenShareEnabled: boolean }) => {
    store.set({})
    audio.playVoiceSound(screenSharing ? 'stream-start' : 'stream-stop')
    const session = { scopeId: voiceScopeId(target), sessionId: self.peerId }
    client.updateMedia({ ...session, screenSharing, tracks: meeting.sending() }).catch(() => {}) // the lease says it too
  }
  const stay = () => {
    const { name, screenShareEnabled: screenSharing } = self
    void stayInCall(client, target, self.peerId, { name, screenSharing, tracks: meeting.sending() })
  }
  const onPageHide = () => sendVoiceLeaveKeepalive(voiceScopeId(target), self.peerId)

  stay()
  if (self.listening) sayListening()
  const lease = setInterval(stay, LEASE_MS)
  window.addEventListener('pagehide', onPageHide)
  const stops = [
    // The backend may have forgotten who was away for long.
    onTryAgain(stay),
    hear(meeting.meta, 'socketConnectionUpdate', ({ state }) => {
      if (state === 'connected' || state === 'reconnecting') store.set({ reconnecting: state === 'reconnecting' })
    }),
    hear(self, 'audioUpdate', onMicrophone),
    hear(self, 'listeningUpdate', ({ listening }) => {
      store.set({})
      if (listening) sayListening()
    }),
    hear(self, 'screenShareUpdate', onShare),
    hear(self, 'videoUpdate', ({ videoEnabled }) => videoEnabled && openCall()),
    hear(self, 'deviceUpdate', ({ device: { kind, deviceId } }) =>
      savePreferences(kind === 'audiooutput' ? { outputDevice: deviceId } : { inputDevice: deviceId }),
    ),
  ]
  return () => {
    clearInterval(lease)
    window.removeEventListener('pagehide', onPageHide)
    for (const stop of stops) stop()
  }
}

const LISTENING = 'listening'

const sayListening = () =>
  defaultToaster("You're listening only", { id: LISTENING, description: 'Turn on your microphone to talk.' })
export const dismissListening = () => defaultToaster.dismiss(LISTENING)
