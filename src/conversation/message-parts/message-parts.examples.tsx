import { MwStack } from '#design/layout/stacks.tsx'
import { Message } from '#design/message/message.tsx'
import { tintOf } from '#src/people/looks/identity-hues.ts'
import { ForwardedMessage } from './forwarded-message.tsx'
import { GifPart } from './gif-part.tsx'
import { MessageActionBar } from './message-action-bar.tsx'
import { MessageEditBox } from './message-edit-box.tsx'
import { ReactionRow } from './reaction-row.tsx'
import { ReplyPreview } from './reply-preview.tsx'
import { SendFailureNotice } from './send-failure-notice.tsx'
import { ThreadChip } from './thread-chip.tsx'

const nothing = () => {}
const AT = Date.UTC(2026, 4, 3, 9, 41)
const tomas = { name: 'Tomás Okafor', initials: 'TO', tint: tintOf('u2') }
const gif = { provider: 'klipy', id: '1', title: 'A cat types', width: 240, height: 180 } as const
const thread = { name: 'Failing checks', unread: false, archived: false, last_at: AT }

const items = [
  { label: 'Reply', onSelect: nothing },
  { label: 'Delete', destructive: true, onSelect: nothing },
]

const bar = (
  <Message data-preview="hover" style={{ height: 40, marginTop: 32 }}>
    <MessageActionBar label="Mara’s message" onReact={nothing} onReply={nothing} onThread={nothing} more={items} />
  </Message>
)

export const examples = {
  'what can be done': bar,
  answered: (
    <MwStack gap={2}>
      <ReplyPreview
        reply={{ author: 'Mara Lindqvist', text: 'The **new build** is on staging.\nCan somebody look?' }}
        onJump={nothing}
      />
      <ReplyPreview reply={{ author: 'Mara Lindqvist', files: true }} onJump={nothing} />
      <ReplyPreview reply={{ gone: true }} onJump={nothing} />
    </MwStack>
  ),
  GIFs: (
    <MwStack gap={2}>
      <GifPart gif={gif} played={{ state: 'loading' }} />
      <GifPart gif={gif} played={{ state: 'gone' }} />
    </MwStack>
  ),
  forwarded: (
    <ForwardedMessage
      forwarded={{ author: 'Mara Lindqvist', files: ['graph.png', 'notes.txt'], from: '#release', at: AT }}
    >
      <span>Uploads are back to normal.</span>
    </ForwardedMessage>
  ),
  'not sent': <SendFailureNotice problem="You can’t post here." onRetry={nothing} onDelete={nothing} />,
  threads: (
    <MwStack gap={2}>
      <ThreadChip thread={thread} />
      <ThreadChip thread={{ ...thread, archived: true }} />
      <ThreadChip
        thread={{ ...thread, unread: true, latest: { author: tomas, at: AT, text: 'The *certificate* had expired.' } }}
      />
    </MwStack>
  ),
  reactions: (
    <ReactionRow
      reactions={[
        { emoji: '👍', count: 5, mine: true, names: ['You', 'Mara', 'Tomás', 'Ada', 'Ben'] },
        { emoji: '🚀', count: 1, mine: false, names: ['Mara'] },
      ]}
      onReact={nothing}
    />
  ),
  editing: <MessageEditBox text="The new build is on staging." maxLength={16_000} onDone={nothing} />,
}
