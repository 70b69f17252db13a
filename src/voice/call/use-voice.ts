import { useState, useSyncExternalStore } from 'react'
import { useTopicNews } from '#src/places/directory/use-topic-news.ts'
import { audioParts } from '../audio/audio-parts.ts'
import { appVoiceClient } from '../transport/voice-client.ts'
import { voiceScopeId } from '../transport/voice-scope.ts'
import { lookAtRoomsNow } from '../transport/room-polls.ts'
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
  const voice = useSyncExternalStore(controller.subscribe, controller.getSnapshot)
  // So others are heard when they come, and a decline is seen when it is made.
  useTopicNews(voice.target ? [`voice:${voiceScopeId(voice.target)}`] : [], NEWS, lookAtRoomsNow)
  return voice
}

const NEWS = ['rosterChanged', 'ringChanged', 'moderationChanged']

/** Most windows never join a call. */
const loadMeeting = () => import('../transport/sfu-meeting.ts')
