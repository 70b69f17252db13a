import { MwStack } from '#design/layout/stacks.tsx'
import { tintOf } from '#src/people/looks/identity-hues.ts'
import { ChatMessage, ChatMessageContinuation, ChatMessageRow, MessageMeta } from './chat-message.tsx'
import { MessageSkeleton } from './message-skeleton.tsx'

const mara = { name: 'Mara Lindqvist', initials: 'ML', tint: tintOf('u1'), online: true }
const TIME = Date.UTC(2026, 4, 3, 9, 41)

export const examples = {
  'a person and a bot': (
    <MwStack gap={3}>
      <ChatMessage author={mara} time={TIME} card={<div style={{ padding: 16 }}>Writes the release notes</div>}>
        {'The new build is on staging.\nCan somebody look at the upload before noon?'}
      </ChatMessage>
      <ChatMessageContinuation time={TIME + 60_000}>It takes about five minutes.</ChatMessageContinuation>
      <ChatMessage
        author={{ name: 'Release helper', bot: true, seed: 'b1', mood: 'replying' }}
        time={TIME + 120_000}
        meta={<MessageMeta>Working for Mara</MessageMeta>}
      >
        I am looking at it.
      </ChatMessage>
      <div data-preview="">
        <ChatMessage author={mara} pending>
          Thanks!
        </ChatMessage>
      </div>
      <ChatMessageRow sending data-preview="">
        <ChatMessageContinuation>This one takes long.</ChatMessageContinuation>
      </ChatMessageRow>
    </MwStack>
  ),
  loading: <MessageSkeleton />,
}
