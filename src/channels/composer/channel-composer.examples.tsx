import { type ReactNode, useState } from 'react'
import { TimeoutContext } from '#src/conversation/composer/timeout.ts'
import type { RowMessage } from '#src/conversation/message-row/row-message.ts'
import { setDraft } from '#src/host/drafts/drafts.ts'
import type { Mentionable, ViewComposerProps } from '../message-view/view-composer.ts'
import { ChannelComposer } from './channel-composer.tsx'

const mentionables: readonly Mentionable[] = [
  { id: 'u1', name: 'Mara Lindqvist', initials: 'ML' },
  { id: 'u2', name: 'Jonas', initials: 'J' },
  { id: 'b1', seed: 'b1', name: 'Release helper', bot: true },
]
const answered: RowMessage = { id: 'm1', author: { name: 'Mara Lindqvist' }, authorId: 'u1', at: 0, text: '' }

type Shown = Partial<ViewComposerProps> & { readonly draft?: string; readonly above?: ReactNode }

function Composer({ draft = '', ...props }: Shown) {
  const [place] = useState(() => {
    const id = `example ${Math.random()}`
    setDraft(id, draft)
    return id
  })
  return (
    <div style={{ height: 190, position: 'relative' }}>
      <ChannelComposer
        ref={null}
        channelId={place}
        name="general"
        mark="#"
        thread={false}
        maxLength={16_000}
        mentionables={mentionables}
        typers={[]}
        sendPending={false}
        sendCurrent={() => true}
        catchUpReading={false}
        onCancelReply={() => {}}
        onEditLast={() => false}
        onSent={() => {}}
        onSend={async () => undefined}
        onUpload={async file => file.name}
        {...props}
      />
    </div>
  )
}

export const examples = {
  empty: () => <Composer typers={mentionables.slice(1)} />,
  'with people in the text': () => (
    <Composer draft="Could @Jonas and @Release helper look at the lights on the pier before the weekend? @Mara Lindqvist says that two of them went out in the storm, and the harbour office wants them back by Friday." />
  ),
  'an answer under older messages': () => (
    <Composer draft="Yes" activeReply={answered} onJumpToPresent={() => {}} sendPending />
  ),
  'timed out': () => (
    <TimeoutContext value={Date.now() + 600_000}>
      <Composer />
    </TimeoutContext>
  ),
  'timed out in the middle of a sentence': () => (
    <TimeoutContext value={Date.now() + 600_000}>
      <Composer draft="And another" />
    </TimeoutContext>
  ),
  'in a narrow pane': () => (
    <div style={{ width: 320 }}>
      <Composer draft="Two lines of text, where the pane has little room" thread />
    </div>
  ),
}
