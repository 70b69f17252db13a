import type { ChatNativeMember } from '#src/places/directory/chat-member.ts'
import { ChannelAccessDialog } from './places/channel-access-dialog.tsx'
import { MessageBotDialog } from './places/message-bot-dialog.tsx'
import { ResetCodeDialog } from './places/reset-code-dialog.tsx'
import { CategoryDialog } from './servers/category-dialog.tsx'
import { ServerDialog } from './servers/create-or-join-server-dialog.tsx'
import { DeleteProjectDialog } from './servers/delete-project-dialog.tsx'
import { InviteDialog } from './servers/invite-dialog.tsx'
import { SlowModeDialog } from './servers/slow-mode-dialog.tsx'

const nothing = () => {}
const later = async () => {}
const closing = { onClose: nothing }

const servers = {
  ...closing,
  defaultName: "Mara's server",
  text: 'K7P2QX',
  onTabChange: nothing,
  onTextChange: nothing,
  onCreate: later,
  onJoin: later,
  onFind: nothing,
  preview: undefined,
}
const invite = { ...closing, serverName: 'Tidepool', onCopy: later, onSettings: nothing, onCreate: later }
const deleting = {
  ...closing,
  name: 'Pump control',
  onCheck: nothing,
  onDelete: async () => 'failed' as const,
  onCopyCode: nothing,
}
const member = (id: string): ChatNativeMember => ({ id, name: id, joined: 0, role: 'member', roles: [], timeout: null })
const access = {
  ...closing,
  name: 'plans',
  project: false,
  serverId: 's1',
  isPrivate: true,
  people: ['Ana', 'Ben', 'Cleo'].map(member),
  viewerId: 'Ana',
  onSave: nothing,
}
const messageBot = { ...closing, serverName: 'Tidepool', onPick: later, onOpenServer: nothing }

export const examples = {}

export const coveringExamples = {
  'a new server': <ServerDialog {...servers} tab="create" />,
  'joining a server': (
    <ServerDialog {...servers} tab="join" preview={{ id: 's1', name: 'Tidepool', inviter: 'Ben', members: 12 }} />
  ),
  'an invite that doesn’t work': <ServerDialog {...servers} tab="join" preview={null} />,
  'no invite': <ServerDialog {...servers} tab="join" text="hello" />,
  'an invite': <InviteDialog {...invite} />,
  'an invite that is made': <InviteDialog {...invite} link="https://harborloom.example/i/K7P2QX" />,
  'a friend': (
    <InviteDialog
      {...invite}
      fromDms
      servers={[
        { id: 's1', name: 'Tidepool' },
        { id: 's2', name: 'Reef' },
      ]}
      onServerChange={nothing}
      error="Couldn't make an invite link."
    />
  ),
  category: (
    <CategoryDialog {...closing} channel="#plans" categories={['Work', 'Fun']} current="Work" onPick={nothing} />
  ),
  'slow mode': <SlowModeDialog {...closing} channel="plans" current={30} onPick={nothing} />,
  'deleting a project': <DeleteProjectDialog {...deleting} held={{ ownCode: true, github: true, working: 2 }} />,
  'a project that can’t be read': <DeleteProjectDialog {...deleting} held="failed" />,
  'who sees a channel': <ChannelAccessDialog {...access} viewers={['user:Ana', 'server:s1#moderator']} />,
  'a channel that its maker leaves': <ChannelAccessDialog {...access} viewers={['user:Ben']} />,
  'who sees a channel is read': <ChannelAccessDialog {...access} viewers={undefined} />,
  'a bot to write to': (
    <MessageBotDialog {...messageBot} bots={[{ id: 'b1', name: 'Scout', description: 'Looks around.' }]} />
  ),
  'no bot to write to': <MessageBotDialog {...messageBot} bots={[]} />,
  'a reset code': <ResetCodeDialog {...closing} name="Ben" code="aB3d-E5fG-7hJ9-kL2m" onCopy={later} />,
}
