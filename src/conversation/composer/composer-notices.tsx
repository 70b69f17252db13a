import * as stylex from '@stylexjs/stylex'
import type { ReactNode } from 'react'
import { Button } from '#design/button/button.tsx'
import { IconButton } from '#design/button/icon-button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { Presence, PresenceItem } from '#design/motion/presence.tsx'
import { colorTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { textEmphasis } from '#design/type/text-styles.ts'
import { typography } from '#design/type/typography.ts'

type ReplyBarProps = {
  /** Whose message is answered; nothing shows without one. */
  readonly name?: string
  /** Shows an icon. */
  readonly media?: boolean
  readonly onCancel: () => void
}

export const ComposerReplyBar = ({ name, media = true, onCancel }: ReplyBarProps) =>
  name !== undefined && (
    <div data-slot="composer-bar" data-variant="reply" className={replyBar}>
      {media && <MwIcon name="reply" size="small" />}
      <span {...stylex.props(styles.text)}>
        Replying to <span {...stylex.props(textEmphasis)}>{name}</span>
      </span>
      <IconButton
        icon="close"
        iconSize="small"
        tone="muted"
        size="icon-extra-small"
        aria-label="Cancel reply"
        onClick={onCancel}
      />
    </div>
  )

type NoticeProps = { readonly open: boolean; readonly children: ReactNode }

/** Says something about what is being written. */
export const ComposerNotice = ({ open, children }: NoticeProps): ReactNode => (
  <Presence>
    {open && (
      <PresenceItem key="notice" role="status" data-slot="composer-bar" data-variant="notice" className={notice}>
        {children}
      </PresenceItem>
    )}
  </Presence>
)

type OlderNoticeProps = { readonly open: boolean; readonly onJump?: () => void }

/** Shows while the list ends before the newest messages. */
export const ComposerOlderNotice = ({ open, onJump }: OlderNoticeProps): ReactNode => (
  <ComposerNotice open={open}>
    You're viewing older messages
    <Button
      variant="link"
      size="small"
      onMouseDown={event => event.preventDefault()} // who writes below goes on there
      onClick={onJump}
    >
      Jump to present
    </Button>
  </ComposerNotice>
)

const styles = stylex.create({
  bar: { alignItems: 'center', color: colorTokens.textMuted, display: 'flex', gap: spaceTokens.size2, minWidth: 0 },
  reply: {
    paddingBlockStart: spaceTokens.size1,
    paddingInlineEnd: spaceTokens.size1,
    paddingInlineStart: spaceTokens.size3,
  },
  notice: { justifyContent: 'center' },
  text: { flexGrow: 1, minWidth: 0, overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' },
})

const { className: replyBar } = stylex.props(typography.metadata, styles.bar, styles.reply)
const { className: notice } = stylex.props(typography.metadata, styles.bar, styles.notice)
