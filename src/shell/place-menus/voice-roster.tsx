import { Suspense } from 'react'
import { lateScreen } from '#design/states/late-screen.tsx'
import { shownName } from '#src/people/looks/chat-person.ts'
import { MembersContext } from '#src/people/looks/member-look.ts'
import type { ChatNativeChannel } from '#src/places/directory/chat-channel.ts'
import { useWorkspace } from '../workspace/workspace-state.ts'

const VoiceMemberList = lateScreen(
  async () => (await import('#src/voice/screens/members/voice-member-list.tsx')).VoiceMemberList,
)

/** Who is in a voice channel of the open server, below its row. */
export function VoiceRoster({ channel: { _id: channelId, name } }: { readonly channel: ChatNativeChannel }) {
  const workspace = useWorkspace()
  const { server, voice, room, me, can } = workspace ?? {}
  if (!server || !voice || !me) return null
  const listed = room?.voice.get(channelId) ?? []
  // After joining, the user sees themselves before the others do.
  const isMissing = voice.connected && voice.target?.channelId === channelId && !listed.some(({ id }) => id === me.id)
  return (
    <MembersContext value={server.members}>
      <Suspense>
        <VoiceMemberList
          members={isMissing ? [...listed, { id: me.id, name: shownName(me) }] : listed}
          voice={voice}
          target={{ serverId: server._id, serverName: server.name, channelId, channelName: name }}
          mod={
            can?.('can_moderate_voice') ? { serverId: server._id, channels: voiceChannels(server.channels) } : undefined
          }
        />
      </Suspense>
    </MembersContext>
  )
}

const voiceChannels = (channels: readonly ChatNativeChannel[]) =>
  channels.filter(({ type }) => type === 'voice').map(({ _id, name }) => ({ id: _id, name }))
