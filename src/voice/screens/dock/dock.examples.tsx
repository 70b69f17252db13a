import type { ComponentProps } from 'react'
import { FakeModules } from '#src/backend/modules/testing/fake-modules.tsx'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import type { VoiceSnapshot } from '../../call/voice-snapshot.ts'
import { fakeMeeting, fakeVoice } from '../../testing/fake-voice.ts'
import { VoiceDock } from './voice-dock.tsx'

export const lounge = { channelId: 'c1', channelName: 'lounge', serverId: 's1', serverName: 'Tidepool' }

type Usage = { readonly near?: boolean; readonly usedHours?: number; readonly capHours?: number }

export const dockBackend = ({ near = false, ...hours }: Usage = {}) =>
  fakeBackend({
    'channel.list': () => ({ items: [] }),
    'directChat.mine': () => ({ items: [] }),
    'voice.usage': ({ scopeId }) => ({ scopeId, near, over: false, ...hours }),
  })

type DockProps = { readonly backend?: ComponentProps<typeof FakeModules>['backend']; readonly voice: VoiceSnapshot }

export const Dock = ({ backend = dockBackend(), voice }: DockProps) => (
  <FakeModules backend={backend}>
    <div style={{ position: 'relative', width: 230 }}>
      <VoiceDock voice={voice} />
    </div>
  </FakeModules>
)

const dock = (voice: Partial<VoiceSnapshot>, usage?: Usage) => (
  <Dock backend={dockBackend(usage)} voice={fakeVoice({ target: lounge, ...voice })} />
)
const joined = { connected: true, meeting: fakeMeeting(), canShare: true, canVideo: true }
const title = 'No microphone found'
const description = 'Plug one in, or pick another microphone in Voice settings.'

export const examples = {
  connecting: dock({}),
  connected: dock(joined, { usedHours: 2.5, capHours: 10 }),
  'deafened, and a share begins': dock({ ...joined, deafened: true, openingShare: true }, { near: true, capHours: 10 }),
  reconnecting: dock({ ...joined, reconnecting: true, selfMuted: true }),
  failed: dock({ target: null, failed: { target: lounge, problem: { title, description, fix: 'voice-settings' } } }),
}
