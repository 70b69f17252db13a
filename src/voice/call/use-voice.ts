import { useState, useSyncExternalStore } from 'react'
import { audioParts } from '../audio/audio-parts.ts'
import { appVoiceClient } from '../transport/voice-client.ts'
import { ownAccount } from './own-account.ts'
import { createVoiceController } from './voice-controller.ts'
import type { VoiceSnapshot } from './voice-snapshot.ts'

/** Makes the window's one voice controller, for as long as the component is there. */
export function useVoice(): VoiceSnapshot {
  const [controller] = useState(() =>
    createVoiceController({
      audio: audioParts,
      client: appVoiceClient(),
      ownAccount() {
        void loadMeeting() // while the account is read
        return ownAccount()
      },
      openMeeting: async options => (await loadMeeting()).createSfuMeeting(options),
    }),
  )
  return useSyncExternalStore(controller.subscribe, controller.getSnapshot)
}

/** Most windows never join a call. */
const loadMeeting = () => import('../transport/sfu-meeting.ts')
