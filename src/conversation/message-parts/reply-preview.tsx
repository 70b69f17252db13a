import * as stylex from '@stylexjs/stylex'
import { MwMessageRoute } from '#design/steps/route.tsx'
import { focusStyles } from '#design/styles/focus-styles.ts'
import { colorTokens, cornerTokens, strokeTokens } from '#design/tokens/tokens.stylex.ts'
import { textEmphasis } from '#design/type/text-styles.ts'
import { ButtonRoot } from '#kit/controls/button/button-root.tsx'
import { previewText } from '#src/lib/markdown/plain-text.ts'

type ReplyPreviewProps = {
  readonly reply: {
    /** Nothing until the message is read. */
    readonly author?: string
    readonly text?: string
    /** It has attachments. */
    readonly files?: boolean
    /** It was deleted. */
    readonly gone?: boolean
  }
  readonly onJump: () => void
}

/** The message that is answered, above the answer. */
export const ReplyPreview = ({ reply, onJump }: ReplyPreviewProps) => (
  <MwMessageRoute
    direction="from"
    title={reply.gone ? 'Original message was deleted' : <Answered reply={reply} onJump={onJump} />}
  />
)

const Answered = ({ reply: { author, text = '', files = false }, onJump }: ReplyPreviewProps) => (
  <span {...stylex.props(styles.line)}>
    {author && <span {...stylex.props(textEmphasis)}>@{author}</span>}{' '}
    {previewText(text) || (files ? 'Click to see attachment' : '…')}
    {/* Over the text, which is no name for a button. */}
    <ButtonRoot
      aria-label={author ? `Jump to ${author}'s message` : 'Jump to the original message'}
      onClick={onJump}
      className={button}
    />
  </span>
)

const styles = stylex.create({
  line: { color: { default: 'inherit', ':is(:hover)': colorTokens.textDefault }, position: 'relative' },
  button: {
    backgroundColor: 'transparent',
    borderRadius: cornerTokens.cornerSmall,
    borderStyle: 'none',
    cursor: 'pointer',
    inset: 0,
    outlineOffset: `calc(${strokeTokens.widthOutline} * -1)`, // the line cuts off what is outside
    padding: 0,
    position: 'absolute',
  },
})

const { className: button } = stylex.props(focusStyles.ring, styles.button)
