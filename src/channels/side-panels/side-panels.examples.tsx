import { MwStack } from '#design/layout/stacks.tsx'
import { MessageCard } from './message-card.tsx'
import { PinnedMessagesPanel } from './pinned-messages-panel.tsx'
import { ThreadsPanel } from './threads-panel.tsx'

const NOON = new Date(2026, 10, 27, 12).getTime()
const nothing = () => {}
const ana = { name: 'Ana', initials: 'A' }
const thread = { unread: false, archived: false, count: 12, at: NOON }
const pin = { id: 'm1', author: ana, at: NOON, text: 'High tide is at **5:40**.\nBring boots.' }

export const examples = {
  threads: (
    <ThreadsPanel
      onOpen={nothing}
      threads={[
        { ...thread, id: 't1', name: 'Salinity of station 4', unread: true, starter: 'Jonas' },
        { ...thread, id: 't2', name: 'New buoys', mark: { icon: 'rocket', color: 'blue' }, count: 1 },
        { ...thread, id: 't3', name: 'Last year’s readings', archived: true, count: 0 },
      ]}
    />
  ),
  'no threads': <ThreadsPanel onOpen={nothing} threads={[]} />,
  'threads that load': <ThreadsPanel onOpen={nothing} threads={undefined} />,
  pins: (
    <PinnedMessagesPanel
      canPin
      offline
      onJump={nothing}
      onUnpin={nothing}
      pins={[pin, { ...pin, id: 'm2', text: '', files: ['map.pdf', 'stations.csv'] }]}
    />
  ),
  'no pins': <PinnedMessagesPanel canPin={false} onJump={nothing} onUnpin={nothing} pins={[]} />,
  'pins that failed': (
    <PinnedMessagesPanel canPin failed onRetry={nothing} onJump={nothing} onUnpin={nothing} pins={undefined} />
  ),
  'a found message': (
    <MwStack>
      <MessageCard {...pin} channel="readings" thread="High tide" words={['tide']} onClick={nothing} current />
      <MessageCard {...pin} channel="Jonas" dm onClick={nothing} />
    </MwStack>
  ),
}
