import { FindServersList } from './find-servers-list.tsx'
import { PublicServerCard } from './public-server-card.tsx'
import { ServerInviteCard } from './server-invite-card.tsx'
import { ServerRulesDialog } from './server-rules-dialog.tsx'
import { SharedBotCard } from './shared-bot-card.tsx'

const nothing = () => {}
const rules = 'Be kind.\nNo photos of nests.'
const shore = {
  id: 's1',
  name: 'Shore Watchers',
  description: 'We count birds along the coast, each first Sunday.',
  rules,
  members: 12,
  online: 3,
}
const reef = { id: 's2', name: 'Reef', description: null, rules: null, members: 1, online: 0 }
const invite = { id: 's3', name: 'Tidepool', inviter: 'Mara', members: 12 }
const scout = {
  name: 'Scout',
  job: 'Reads the tide tables and tells you when to go out.',
  face: 'scout',
  by: 'Mara',
  hasRouting: true,
  connectors: ['calendar', 'weather', 'mail', 'docs'],
  routines: [{ text: 'Look at the tides', time: '07:30' }],
}
const joining = { joining: false, onJoin: nothing, onDismiss: nothing }
const adding = { adding: false, onAdd: nothing, onDismiss: nothing }

export const examples = {
  'an invite': <ServerInviteCard {...joining} invite={invite} />,
  'an invite that is accepted': <ServerInviteCard {...joining} invite={invite} joining />,
  'an invite that is read': <ServerInviteCard {...joining} invite={undefined} />,
  'an invite that doesn’t work': <ServerInviteCard {...joining} invite={null} />,
  'a public server': <PublicServerCard {...joining} server={shore} />,
  'on the way in': <PublicServerCard {...joining} server={reef} joining />,
  'no such server': <PublicServerCard {...joining} server={null} />,
  'a server that is read': <PublicServerCard {...joining} server={undefined} />,
  'the directory': (
    <FindServersList servers={[shore, reef]} search="" onSearch={nothing} onJoin={nothing} joining="s1" />
  ),
  'a shared bot': <SharedBotCard {...adding} bot={scout} />,
  'no such bot': <SharedBotCard {...adding} bot={null} />,
}

export const coveringExamples = {
  rules: <ServerRulesDialog serverName="Shore Watchers" rules={rules} onAccept={nothing} onClose={nothing} />,
}
