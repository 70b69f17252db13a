import * as stylex from '@stylexjs/stylex'
import { LinkButton } from '#design/button/link-button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { ThinkingIndicator } from '#src/conversation/bot-steps/working-indicators.tsx'
import { toPlainText } from '#src/lib/markdown/plain-text.ts'
import { typography } from '#design/type/typography.ts'
import { ChatMessage } from '#src/conversation/message-row/chat-message.tsx'
import { OnlyYouNotice } from '#src/conversation/system-rows/conversation-notes.tsx'
import { MessageText } from '#src/conversation/text/message-text.tsx'
import type { CatchUpSource } from '../room/catch-up.ts'
import type { ShownCatchUp } from '../room/use-catch-up.ts'

type CatchUpCardProps = {
  readonly catchUp: ShownCatchUp
  readonly onCatchupSource?: (source: CatchUpSource) => void
  readonly onDismissCatchUp?: () => void
}

/** What was said in a place, in short and for this person alone. */
export const CatchUpCard = ({ catchUp, onCatchupSource, onDismissCatchUp }: CatchUpCardProps) => (
  <div {...stylex.props(styles.row)}>
    <ChatMessage author={{ name: 'Catch up', bot: true, icon: <MwIcon name="list" size="inline" /> }} live>
      <Body catchUp={catchUp} onCatchupSource={onCatchupSource} />
      <OnlyYouNotice onDismiss={onDismissCatchUp} />
    </ChatMessage>
  </div>
)

function Body({ catchUp: { text, bullets }, onCatchupSource }: Omit<CatchUpCardProps, 'onDismissCatchUp'>) {
  if (text === null) return <ThinkingIndicator label="Reading the channel" />
  if (bullets.length === 0) return <MessageText text={text} />
  return (
    <ul {...stylex.props(typography.body, styles.list)}>
      {bullets.map(({ text: line, sources }) => (
        <li key={sources[0]?.id}>
          {toPlainText(line)}
          {sources.map(source => (
            <LinkButton
              key={source.id}
              aria-label={`Open source ${source.handle}`}
              onClick={() => onCatchupSource?.(source)}
              {...stylex.props(styles.source)}
            >
              Source {source.handle}
            </LinkButton>
          ))}
        </li>
      ))}
    </ul>
  )
}

const styles = stylex.create({
  row: { paddingBlockStart: spaceTokens.size3 },
  list: { margin: 0, paddingInlineStart: spaceTokens.size4 },
  source: { marginInlineStart: spaceTokens.size1 },
})
