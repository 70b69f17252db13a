import type { RowMessage } from '#src/conversation/message-row/row-message.ts'
import { MessageView } from './message-view.tsx'

const NOON = new Date(2026, 10, 27, 12).getTime()
const MINUTE_MS = 60_000

const said = (minute: number, name: string, text: string, own: Partial<RowMessage> = {}): RowMessage => ({
  id: `m${minute}`,
  author: { name, initials: name.slice(0, 1) },
  authorId: name,
  at: NOON + minute * MINUTE_MS,
  text,
  ...own,
})
const scout = { author: { name: 'Scout', bot: true, seed: 'b1' }, authorId: 'b1' }

const messages = [
  said(-1500, 'Mara', 'The buoys are out. Next reading at high tide.'),
  said(0, 'Jonas', 'Morning! Did anybody look at the **salinity** of station 4?'),
  said(1, 'Jonas', 'It jumped by 3 overnight.'),
  said(3, 'Priya', 'That is the river after the rain. @Scout can you compare it with last spring?'),
  said(4, 'Scout', '', {
    ...scout,
    reply: {
      status: 'done',
      for: 'Priya',
      for_id: 'Priya',
      parts: [
        { type: 'text', text: 'Last spring it rose by **2.7** after 40 mm of rain, and was back after two days.' },
      ],
    },
  }),
  said(12, 'Mara', 'Good, so nothing is broken.'),
]
const shown = {
  channelId: 'c1',
  name: 'readings',
  topic: 'What the stations tell',
  messages,
  mentionables: [{ name: 'Scout', bot: true, seed: 'b1' }],
  typing: ['Jonas'],
  onSend: async () => undefined,
}

const Frame = (props: Partial<Parameters<typeof MessageView>[0]>) => (
  <div style={{ display: 'flex', height: 620 }}>
    <MessageView {...shown} {...props} />
  </div>
)

export const examples = {
  'a channel': <Frame unreadFrom={NOON + 12 * MINUTE_MS} />,
  'a catch-up': (
    <Frame
      done={false}
      catchUp={{
        text: '2 recent messages summarized.',
        bullets: messages.slice(1, 3).map(({ id, text, at }, index) => ({
          text: `Jonas: ${text}`,
          sources: [{ handle: index + 1, id, channel_id: 'c1', created_at: at, room: 's1' }],
        })),
      }}
      onDismissCatchUp={() => {}}
    />
  ),
  loading: <Frame loaded={false} messages={[]} />,
}
