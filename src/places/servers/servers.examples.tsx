import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { InviteLinkRow } from './invite-link-row.tsx'
import { ServerInviteCard } from './server-invite-card.tsx'
import { ServerTile } from './server-tile.tsx'

const nothing = () => {}
const invite = { id: 's1', name: 'Tidepool', inviter: 'Mara', members: 12 }
const answers = { onJoin: nothing, onDismiss: nothing }

export const examples = {
  tiles: (
    <MwRow>
      <ServerTile server={invite} />
      <ServerTile server={invite} size="tile" />
      <ServerTile server={{ id: 's2', name: 'Harbor light' }} size="tile" />
    </MwRow>
  ),
  links: (
    <MwStack gap={4}>
      <InviteLinkRow label="Invite link" value="https://quorvex.example/i/7f3k2" onCopy={nothing} hint="For a week." />
      <InviteLinkRow label="Reset code" onCopy={nothing} />
    </MwStack>
  ),
  invite: <ServerInviteCard {...answers} invite={invite} />,
  'invite that is joined': <ServerInviteCard {...answers} invite={invite} joining />,
  'invite that is read': <ServerInviteCard {...answers} invite={undefined} />,
  'broken invite': <ServerInviteCard {...answers} invite={null} />,
}
