import type { Item } from '#modules/inbox/data.ts'
import { AttentionList } from './attention-list.tsx'
import type { InboxRow } from './inbox-rows.ts'
import { type InboxTab, InboxTabs } from './inbox-tabs.tsx'

const nothing = () => {}
const HOUR_MS = 3_600_000
const now = new Date()

const row = (name: string, text: string, channel: string, hours: number): InboxRow => ({
  key: name,
  author: { name, initials: name.slice(0, 1) },
  at: now.getTime() - hours * HOUR_MS,
  text,
  channel,
  dm: channel.startsWith('@'),
})
const rows = [
  row('Mara Lindqvist', '@jonas can you look at the lamps before the weekend?', 'general · Tidepool', 1),
  row('Priya', 'Thanks! See you on the quay.', '@priya', 30),
]
const item = (kind: Item['kind'], title: string, hours: number): Item => ({
  userId: 'me',
  key: title,
  kind,
  title,
  placeId: 'p',
  thingId: 't',
  at: new Date(now.getTime() - hours * HOUR_MS).toISOString(),
  state: 'open',
})
const items = [
  item('ask', 'Which of the two lamps should I order?', 1),
  item('threadReady', 'Write the launch page', 5),
  item('threadStuck', 'Move the site to the new server', 30),
  item('card', 'TIDE-4 Launch page', 60),
]

const attention = (shown: readonly Item[]) => (
  <AttentionList items={shown} now={now} onOpen={nothing} onClear={nothing} onClearAll={nothing} />
)
const inbox = (tab: InboxTab, given: Partial<Parameters<typeof InboxTabs>[0]> = {}) => (
  <div style={{ maxWidth: 420 }}>
    <InboxTabs
      tab={tab}
      onTabChange={nothing}
      attention={attention(items)}
      attentionLabel="Attention 4"
      mentions={rows}
      unreads={rows}
      failed={{ mentions: false, unreads: false }}
      retrying={false}
      offline={false}
      onRetry={nothing}
      onOpen={nothing}
      onMarkRead={nothing}
      {...given}
    />
  </div>
)

export const examples = {
  mentions: inbox('mentions', { offline: true }),
  unreads: inbox('unreads'),
  attention: inbox('attention'),
  'nothing new': inbox('mentions', { mentions: [] }),
  'all read': inbox('unreads', { unreads: [] }),
  'nothing waits': inbox('attention', { attention: attention([]), attentionLabel: 'Attention' }),
  failed: inbox('mentions', { mentions: undefined, failed: { mentions: true, unreads: true } }),
}
