import { type ComponentProps, type ReactNode, Suspense } from 'react'
import { FakeModules } from '#src/backend/modules/testing/fake-modules.tsx'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import type { VoiceSnapshot } from '../../call/voice-snapshot.ts'
import { dmCallTarget } from '../../call/voice-target.ts'
import { fakeMeeting, fakeVoice } from '../../testing/fake-voice.ts'
import { SfuParticipant } from '../../transport/participants.ts'
import { CallRowSwitch, CallStageSwitch, StreamStageSwitch } from './stage-switches.tsx'

const target = { channelId: 'c1', channelName: 'lounge', serverId: 's1', serverName: 'Tidepool' }
const people = { ana: 'Ana Pires', jonas: 'Jonas Weber' }

/** A call with these people in it, as the one who sees it is. */
export function callWith(ids: readonly (keyof typeof people)[], fields: Partial<VoiceSnapshot> = {}) {
  const meeting = fakeMeeting()
  const participants = ids.map(id => new SfuParticipant(`session-${id}`, id, people[id]))
  for (const person of participants) meeting.participants.joined.map.set(person.id, person)
  const voice = { target, connected: true, callOpen: true, canShare: true, canVideo: true, ...fields }
  return { meeting, participants, voice: fakeVoice({ ...voice, meeting }) }
}

export const Pane = ({ children }: { readonly children: ReactNode }) => (
  <FakeModules
    backend={fakeBackend({ 'channel.list': () => ({ items: [] }), 'directChat.mine': () => ({ items: [] }) })}
  >
    <div style={{ display: 'flex', flexDirection: 'column', height: 420, maxWidth: '100%', width: 680 }}>
      <Suspense>{children}</Suspense>
    </div>
  </FakeModules>
)

const call = (voice: VoiceSnapshot, chat?: Pick<ComponentProps<typeof CallStageSwitch>, 'onChat' | 'chatOpen'>) => (
  <Pane>
    <CallStageSwitch voice={voice} {...chat} />
  </Pane>
)
const leftBy = { id: 'ana', name: people.ana }
const shared = callWith(['ana', 'jonas'], { watching: 'ana', level: () => -30 })
for (const person of shared.participants) person.screenShareEnabled = true

const ana = { id: 'ana', name: people.ana }
const dialing = fakeVoice({ target: dmCallTarget('d1', ana.name, true), dialing: ana, callOpen: true })

export const examples = {
  ringing: call(dialing),
  answering: call({ ...dialing, answering: true, deafened: true }),
  'a share begins': call(fakeVoice({ target, openingShare: true, callOpen: true })),
  alone: call(callWith([]).voice),
  'with others, who share their screens': call(shared.voice, { onChat() {}, chatOpen: true }),
  'the other one has left': call(callWith([], { leftBy }).voice),
  'a shared screen': (
    <Pane>
      <StreamStageSwitch voice={shared.voice} />
    </Pane>
  ),
  'above a chat': (
    <Pane>
      <CallRowSwitch voice={callWith(['ana']).voice} onOpen={() => {}} />
    </Pane>
  ),
}
