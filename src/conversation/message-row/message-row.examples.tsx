import { type ReactNode, useState } from 'react'
import { tintOf } from '#src/people/looks/identity-hues.ts'
import type { BotReply } from '#modules/message/bot-reply.ts'
import { SwipeReplyRoot } from '../composer/swipe-reply-row.tsx'
import { mentionPatternContext } from '../text/mention-pattern-context.ts'
import { MessageRow } from './message-row.tsx'
import type { MessageRowProps } from './message-row-props.ts'
import type { RowActions } from './row-actions.ts'
import { AuthorCardContext } from './row-contexts.ts'
import type { RowMessage } from './row-message.ts'

const DAY = Date.UTC(2026, 4, 3, 7)
const at = (minute: number) => DAY + minute * 60_000

const person = (id: string, name: string, initials: string) => ({ name, initials, tint: tintOf(id), online: true })
const mara = { author: person('u1', 'Mara Lindqvist', 'ML'), authorId: 'u1' }
const tomas = { author: person('u2', 'Tomás Okafor', 'TO'), authorId: 'u2' }
const me = { author: person('u3', 'Ada Novak', 'AN'), authorId: 'u3', mine: true }
const helper = { author: { name: 'Release helper', bot: true, seed: 'b1' }, authorId: 'b1' }

const picture = (color: string) =>
  `data:image/svg+xml,${encodeURIComponent(
    `<svg xmlns="http://www.w3.org/2000/svg" width="640" height="400"><rect width="640" height="400" fill="${color}"/><path d="M0 320l90-60 80 30 110-150 100 90 90-120 170 140v150H0z" fill="#fff8"/></svg>`,
  )}`

const reply: BotReply = {
  status: 'done',
  for: 'Ada',
  for_id: 'u3',
  parts: [
    { type: 'text', text: 'Uploads work again. Two of **214** checks failed, both because of the old certificate.' },
  ],
}

const atWork: BotReply = {
  ...reply,
  status: 'streaming',
  parts: [
    { type: 'text', text: 'I renew it on the other servers, too.' },
    { type: 'step', tool: 'exec', arg: 'ls /etc/certificates', status: 'done', output: 'uploads.pem' },
    { type: 'step', tool: 'read', arg: 'uploads.pem', status: 'done' },
    {
      type: 'approval',
      key: 'a1',
      what: 'restart the upload service',
      command: 'systemctl restart uploads',
      why: 'It still holds the old certificate.',
      status: 'pending',
    },
  ],
}

const nothing = () => {}
const done = async () => {}
export const actions: RowActions = {
  react: nothing,
  reply: nothing,
  pin: nothing,
  jump: nothing,
  askDelete: nothing,
  channelId: 'c1',
  setEditing: nothing,
  composer: { current: null },
  onReact: done,
  onDecide: done,
  onStop: nothing,
  onPin: done,
  onThread: nothing,
  onForward: nothing,
  onOpenCard: nothing,
  onMarkUnread: done,
  onReport: nothing,
  onDelete: nothing,
  onCopyLink: nothing,
  onEdit: done,
  onOpenMessage: nothing,
  onShowPins: nothing,
}

type Row = Omit<MessageRowProps, 'm' | 'act'> & { readonly m: Partial<RowMessage> & Pick<RowMessage, 'author'> }

export const rows: readonly Row[] = [
  { newDay: true, m: { ...mara, at: at(0), text: 'Good morning! The new build is on staging.' } },
  {
    continued: true,
    m: {
      ...mara,
      at: at(1),
      text: '@Tomás Okafor can you look at the upload before noon? I left two questions in the notes, and https://harborloom.example/guide has the steps.',
      reactions: [
        { emoji: '👍', count: 3, mine: true, names: ['Ada', 'Tomás', 'Ben'] },
        { emoji: '🚀', count: 1, mine: false, names: ['Ben'] },
      ],
    },
  },
  { continued: true, m: { ...mara, at: at(2), text: 'It takes about five minutes.', edited: true } },
  {
    m: {
      ...tomas,
      at: at(9),
      text: 'This is the traffic since yesterday.',
      files: [
        { url: picture('#5d8fb8'), name: 'traffic.png', type: 'image/png', width: 640, height: 400 },
        { url: '/notes', name: 'Notes on the release.pdf', type: 'application/pdf', size: 340_000 },
      ],
    },
  },
  {
    m: {
      ...me,
      at: at(12),
      text: 'Looks calm. Shall we go on?',
      replyTo: { id: 'm4', author: 'Tomás Okafor', text: 'This is the traffic since yesterday.', files: 2 },
    },
  },
  { m: { ...mara, at: at(13), text: '', pin: { by: 'Mara Lindqvist', messageId: 'm1', at: at(0) } } },
  {
    m: {
      ...helper,
      at: at(14),
      text: '',
      reply,
      thread: {
        id: 't1',
        name: 'Failing checks',
        count: 4,
        unread: true,
        archived: false,
        latest: { author: tomas.author, at: at(20), text: 'The certificate had expired, I renewed it.' },
      },
    },
  },
  {
    unread: true,
    m: {
      ...mara,
      at: at(31),
      text: 'When do we release?',
      poll: {
        answers: [
          { text: 'Today', count: 3, mine: true },
          { text: 'Tomorrow', count: 1, mine: false },
        ],
        multi: false,
        closed: false,
        voters: 4,
      },
    },
  },
  {
    m: {
      ...tomas,
      at: at(33),
      text: '',
      forwarded: { author: 'Ben Ito', text: 'The customers are **happy**.', files: [], from: '#support', at: at(-500) },
    },
  },
  { m: { ...tomas, author: person('u9', 'Cleo Adeyemi', 'CA'), at: at(34), text: '', joined: true } },
  {
    m: {
      ...mara,
      at: at(35),
      text: '',
      mod: { by: 'Mara Lindqvist', target: 'Ben Ito', action: 'timeout', minutes: 60 },
    },
  },
  {
    m: {
      ...mara,
      at: at(36),
      text: 'Read the reports of the night and tell what needs somebody.',
      event: { kind: 'spawned', by: 'Mara Lindqvist', bot: 'Tide', member: { name: 'Tide', bot: true, seed: 'wave' } },
    },
  },
  { m: { ...helper, at: at(38), text: '', reply: atWork } },
  { m: { ...me, at: at(40), text: 'On my way.', outgoing: 'sending' } },
  {
    continued: true,
    m: { ...me, at: at(40), text: 'See you there!', outgoing: 'failed', problem: 'You can’t post here.' },
  },
]

type ConversationProps = { readonly children: ReactNode }

export const Conversation = ({ children }: ConversationProps) => (
  <mentionPatternContext.Provider value={/@(?:Tomás Okafor|here)/giu}>
    <AuthorCardContext value={({ author }) => <div style={{ padding: 16 }}>{author.name}</div>}>
      <SwipeReplyRoot>{children}</SwipeReplyRoot>
    </AuthorCardContext>
  </mentionPatternContext.Provider>
)

export const rowMessage = (id: string, message: Row['m']): RowMessage => ({
  id,
  authorId: '',
  at: DAY,
  text: '',
  ...message,
})

function Channel() {
  const [editing, setEditing] = useState<string>()
  const [act] = useState(() => ({ current: { ...actions, setEditing } }))
  return (
    <Conversation>
      {rows.map(({ m, ...row }, index) => {
        const id = `m${index + 1}`
        return (
          // What is on its way looks weak on purpose.
          <div key={id} data-preview={m.outgoing === 'sending' ? '' : undefined}>
            <MessageRow {...row} m={rowMessage(id, m)} editing={editing === id} act={act} />
          </div>
        )
      })}
    </Conversation>
  )
}

export const examples = {
  'a channel': Channel,
  'a narrow channel': (
    <div style={{ maxWidth: 360 }}>
      <Channel />
    </div>
  ),
}
