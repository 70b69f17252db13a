import * as stylex from '@stylexjs/stylex'
import type { ReactNode } from 'react'
import { cardButton } from '#design/card/card-button-styles.ts'
import { MwIcon } from '#design/icons/icon.tsx'
import { afterSteps, entrances } from '#design/motion/entrances.ts'
import { focusStyles } from '#design/styles/focus-styles.ts'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { Meta, Text } from '#design/type/text.tsx'
import { Time } from '#design/type/time.tsx'
import { typography } from '#design/type/typography.ts'
import { ButtonRoot } from '#kit/controls/button/button-root.tsx'
import { toPlainText } from '#src/lib/markdown/plain-text.ts'
import { useClock } from '#src/lib/time/clock.ts'
import { formatCalendarTime } from '#src/lib/time/format-time.ts'
import type { AvatarMember } from '#src/people/avatars/avatar-member.ts'
import { MemberAvatar } from '#src/people/avatars/member-avatar.tsx'
import type { ChatNativeMessage } from '../messages/chat-message.ts'
import { markedWords } from './marked-words.tsx'

/** Later cards come in together with this one. */
const LAST_STEP = 7

type MessageCardProps = {
  readonly author: AvatarMember
  /** In epoch milliseconds. */
  readonly at: number
  readonly text: string
  /** Names. */
  readonly files?: readonly string[]
  /** The name of the place that it was said in. */
  readonly channel?: string
  readonly dm?: boolean
  readonly thread?: string
  /** Words to mark in the text. */
  readonly words?: readonly string[]
  /** Its place in the list, for when it comes in. */
  readonly index?: number
  readonly current?: boolean
  readonly onClick: () => void
  /** Stand over its corner. */
  readonly actions?: ReactNode
}

/** A message outside of its conversation, which it opens. */
export function MessageCard(props: MessageCardProps) {
  const { author, at, text, files = [], channel, dm = false, thread, words = [], index = 0, current = false } = props
  const { onClick, actions } = props
  const when = useClock(() => formatCalendarTime(at))
  return (
    <div {...stylex.props(styles.frame, entrances.rise, afterSteps(Math.min(index, LAST_STEP)))}>
      <ButtonRoot
        onClick={onClick}
        aria-current={current ? 'true' : undefined}
        {...stylex.props(typography.navigation, focusStyles.ring, cardButton.card, current && cardButton.current)}
      >
        {(channel ?? thread) !== undefined && (
          <Meta {...stylex.props(styles.line)}>
            {channel !== undefined && <MwIcon name={dm ? 'message' : 'hash'} size="small" />}
            {channel}
            {thread !== undefined && <MwIcon name="thread" size="small" />}
            {thread}
          </Meta>
        )}
        <span {...stylex.props(styles.line)}>
          <MemberAvatar member={author} size="medium" />
          <Text variant="itemTitle">{author.name}</Text>
          <Meta>
            <Time dateTime={new Date(at).toISOString()}>{when}</Time>
          </Meta>
        </span>
        {text && (
          <span dir="auto" {...stylex.props(styles.text)}>
            {markedWords(toPlainText(text, { lines: true }), words)}
          </span>
        )}
        {files.length > 0 && (
          <Meta {...stylex.props(styles.line)}>
            <MwIcon name="file" size="small" />
            <span {...stylex.props(styles.cut)}>{files.join(', ')}</span>
          </Meta>
        )}
      </ButtonRoot>
      {actions && <div {...stylex.props(styles.actions)}>{actions}</div>}
    </div>
  )
}

/** A message of the chat screens as its card reads it. */
export const messageCardProps = (
  message: ChatNativeMessage,
  authorOf: (message: ChatNativeMessage) => AvatarMember,
): Pick<MessageCardProps, 'author' | 'at' | 'text' | 'files'> => ({
  author: authorOf(message),
  at: message.created_at,
  text: [message.text, message.forwarded?.text].filter(Boolean).join('\n'),
  files: [...message.attachments.map(({ name }) => name), ...(message.forwarded?.files ?? [])],
})

/** One of a place's own workers goes by the name of that place, and is spoken of as itself there. */
export function spokenAuthor(
  author: AvatarMember,
  { thread, channel }: { readonly thread?: string; readonly channel?: string },
): AvatarMember {
  const place = thread ?? channel
  if (author.spoken === undefined || !place) return author
  return { ...author, name: place, spoken: `${author.name}, in ${place}` }
}

const styles = stylex.create({
  frame: { position: 'relative' },
  line: { alignItems: 'center', display: 'flex', gap: spaceTokens.size1_5, maxWidth: '100%', minWidth: 0 },
  text: { maxWidth: '100%', overflowWrap: 'anywhere', whiteSpace: 'pre-wrap' },
  cut: { overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' },
  actions: {
    display: 'flex',
    gap: spaceTokens.size1,
    insetBlockStart: spaceTokens.size2,
    insetInlineEnd: spaceTokens.size2,
    position: 'absolute',
  },
})
