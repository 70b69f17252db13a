import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { InviteLinkRow } from './invite-link-row.tsx'
import { ServerTile } from './server-tile.tsx'

const nothing = () => {}

export const examples = {
  tiles: (
    <MwRow>
      <ServerTile server={{ id: 's1', name: 'Tidepool' }} />
      <ServerTile server={{ id: 's1', name: 'Tidepool' }} size="tile" />
      <ServerTile server={{ id: 's2', name: 'Harbor light' }} size="tile" />
    </MwRow>
  ),
  links: (
    <MwStack gap={4}>
      <InviteLinkRow label="Invite link" value="https://quorvex.example/i/7f3k2" onCopy={nothing} hint="For a week." />
      <InviteLinkRow label="Reset code" onCopy={nothing} />
    </MwStack>
  ),
}
