import { FakeModules } from '#src/backend/modules/testing/fake-modules.tsx'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import { fakeVoice } from '../../testing/fake-voice.ts'
import { VoiceMemberList } from './voice-member-list.tsx'
import { VoiceMemberRow } from './voice-member-row.tsx'

const target = { channelId: 'c1', channelName: 'lounge', serverId: 's1', serverName: 'Tidepool' }

export const examples = {
  'a channel': (
    <FakeModules backend={fakeBackend()}>
      <div style={{ width: 240 }}>
        <VoiceMemberList
          voice={fakeVoice()}
          target={target}
          members={[
            { id: 'ana', name: 'Ana Pires', live: true },
            { id: 'jonas', name: 'Jonas Weber-Lindqvist the Third', mute: true },
            { id: 'tom', name: 'Tom', mute: true, deaf: true, listening: true },
          ]}
        />
      </div>
    </FakeModules>
  ),
  'in the same call': (
    <div style={{ width: 240 }}>
      <VoiceMemberRow
        member={{ name: 'Ana Pires', initials: 'AP' }}
        camera
        muted
        ringRef={ring => ring?.style.setProperty('--level', '1')}
      />
      <VoiceMemberRow member={{ name: 'Tom', initials: 'T' }} deafened muted />
    </div>
  ),
}
