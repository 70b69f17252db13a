import * as stylex from '@stylexjs/stylex'
import { Button } from '#design/button/button.tsx'
import { MwPanelHeaderTitle } from '#design/frame/panel-header.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { colorTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { Text } from '#design/type/text.tsx'
import { Time } from '#design/type/time.tsx'
import { messageRecords } from '#modules/message/records.ts'
import { useNetwork } from '#src/backend/backend.ts'
import { useViewData } from '#src/backend/modules/view-data.ts'
import { formatClockTime } from '#src/lib/time/format-time.ts'
import type { Outbox } from '#src/outbox/outbox.ts'
import { WaitingRows } from '../frame/waiting-rows.tsx'
import type { OpenChannel } from '../place/place-state.ts'
import { PaneHeader } from './pane.tsx'
import { PlainComposer } from './plain-composer.tsx'
import { useUnsent } from './send-queue.ts'

type PlainConversationProps = {
  readonly channel: OpenChannel
  readonly isDm: boolean
  readonly queue: Outbox
}

/** The messages of a channel or a direct chat, and a field to write one. */
export function PlainConversation({ channel: { _id: id, name }, isDm, queue }: PlainConversationProps) {
  const placeId = `${isDm ? 'dm' : 'channel'}:${id}`
  const list = useViewData(messageRecords, 'list', { placeId, limit: 50 })
  const messages = (list?.items ?? []).flatMap(row => (row.type === 'message' ? row.message : []))
  const unsent = useUnsent(queue, id, messages)
  const isOnline = useNetwork()

  return (
    <>
      <PaneHeader>
        <MwPanelHeaderTitle icon={isDm ? 'message' : 'hash'}>{name}</MwPanelHeaderTitle>
      </PaneHeader>
      <div {...stylex.props(styles.scroller)}>
        {list ? (
          <MwStack as="ol" gap={3} padding={4} aria-label="Messages">
            {messages.map(message => (
              <li key={message.id}>
                <Text variant="itemTitle">{message.authorName}</Text>{' '}
                <Time dateTime={message.at}>{formatClockTime(Date.parse(message.at))}</Time>
                <Words>{message.text}</Words>
              </li>
            ))}
            {unsent.map(({ key, payload, problem }) => (
              <li key={key} {...stylex.props(styles.unsent)}>
                <Words>{String(payload.text)}</Words>
                {problem && <Button size="small" onClick={() => queue.discard(key)}>{`${problem} Discard`}</Button>}
              </li>
            ))}
          </MwStack>
        ) : (
          <WaitingRows />
        )}
      </div>
      {!isOnline && (
        <Text as="p" role="status" variant="metadata" muted className={notice}>
          Reconnecting. What you write is sent when the connection is back.
        </Text>
      )}
      <PlainComposer label={`Message ${isDm ? '' : '#'}${name}`} onSend={text => queue.add(id, { placeId, text })} />
    </>
  )
}

const Words = ({ children }: { readonly children: string }) => (
  <Text as="p" variant="conversation" className={words}>
    {children}
  </Text>
)

const styles = stylex.create({
  // Reversed, it stands at its end and stays there.
  scroller: { display: 'flex', flexDirection: 'column-reverse', flexGrow: 1, minHeight: 0, overflowY: 'auto' },
  words: { whiteSpace: 'pre-wrap' },
  unsent: { color: colorTokens.textMuted },
  notice: { paddingBlockEnd: spaceTokens.size2, paddingInline: spaceTokens.size4 },
})
const { className: words } = stylex.props(styles.words)
const { className: notice } = stylex.props(styles.notice)
