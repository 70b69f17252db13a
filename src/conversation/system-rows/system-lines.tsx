import * as stylex from '@stylexjs/stylex'
import type { ReactNode } from 'react'
import { Button } from '#design/button/button.tsx'
import { LinkButton } from '#design/button/link-button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwMessageNotice, MwMessageNoticeStrong, MwMessageNoticeText } from '#design/message/notice.tsx'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { Meta } from '#design/type/text.tsx'
import { ReactionRow } from '../message-parts/reaction-row.tsx'
import type { MessageReaction, ModerationLine, PinLine } from '../message-row/row-message.ts'
import { moderationText } from './moderation-text.ts'

const Line = ({ icon, children }: { readonly icon: ReactNode; readonly children: ReactNode }) => (
  <MwMessageNotice size="small">
    <MwMessageNoticeText icon={icon}>{children}</MwMessageNoticeText>
  </MwMessageNotice>
)

type PinNoticeProps = {
  readonly pin: PinLine
  readonly onOpen?: (messageId: string, at: number) => void
  readonly onShowPins?: () => void
}

export function PinNotice({ pin: { by, messageId, at }, onOpen, onShowPins }: PinNoticeProps) {
  return (
    <Line icon={<MwIcon name="pin" size="small" />}>
      <MwMessageNoticeStrong>{by}</MwMessageNoticeStrong> pinned{' '}
      {at !== undefined && onOpen ? (
        <LinkButton onClick={() => onOpen(messageId, at)}>a message</LinkButton>
      ) : (
        'a message'
      )}{' '}
      to this channel.
      {onShowPins && (
        <>
          {' See all '}
          {/* Agents have the header's button of the same name. */}
          <LinkButton data-agent-hidden="" onClick={onShowPins}>
            pinned messages
          </LinkButton>
          .
        </>
      )}
    </Line>
  )
}

export const ModerationRow = ({ mod }: { readonly mod: ModerationLine }) => (
  <Line icon={<MwIcon name="shield" size="small" />}>
    <MwMessageNoticeStrong>{mod.by}</MwMessageNoticeStrong> {moderationText(mod)}
  </Line>
)

type JoinRowProps = {
  readonly name: string
  /** As it was stored. */
  readonly text?: string
  readonly mine?: boolean
  readonly reactions?: readonly MessageReaction[]
  readonly onReact?: (emoji: string) => void
}

const WAVE = '👋'

/** Somebody has come into the server. Others can wave. */
export function JoinRow({ name, text = '', mine = false, reactions = [], onReact }: JoinRowProps) {
  const isPlain = !text || text.endsWith('joined the server.')
  const sentence = isPlain ? `${name} joined the server.` : text
  return (
    <>
      <Line icon={<MwIcon name="arrowRight" size="small" />}>
        {sentence.startsWith(`${name} `) ? (
          <>
            <MwMessageNoticeStrong>{name}</MwMessageNoticeStrong>
            {sentence.slice(name.length)}
          </>
        ) : (
          sentence
        )}
      </Line>
      {isPlain && <Welcome mine={mine} reactions={reactions} onReact={onReact} />}
    </>
  )
}

type WelcomeProps = Required<Pick<JoinRowProps, 'mine' | 'reactions'>> & Pick<JoinRowProps, 'onReact'>

function Welcome({ mine, reactions, onReact }: WelcomeProps) {
  if (mine && reactions.length === 0)
    return (
      <Meta as="p" {...stylex.props(styles.welcome)}>
        Say hi, or ask a bot to make something.
      </Meta>
    )
  if (reactions.some(({ emoji }) => emoji === WAVE)) {
    return (
      <div {...stylex.props(styles.welcome, styles.wiggling)}>
        <ReactionRow reactions={reactions} onReact={onReact} />
      </div>
    )
  }
  if (mine || !onReact) return null
  return (
    <div {...stylex.props(styles.welcome)}>
      <Button variant="secondary" size="small" onClick={() => onReact(WAVE)}>
        {WAVE} Wave
      </Button>
    </div>
  )
}

const wiggle = stylex.keyframes({
  '0%': { rotate: '0deg' },
  '25%': { rotate: '-14deg' },
  '50%': { rotate: '10deg' },
  '75%': { rotate: '-6deg' },
  '100%': { rotate: '0deg' },
})

const styles = stylex.create({
  welcome: { display: 'flex', justifyContent: 'center', paddingBlockStart: spaceTokens.size1 },
  wiggling: {
    animationDuration: '0.5s',
    animationName: {
      default: wiggle,
      ':is(.reduce-motion *)': 'none',
      '@media (prefers-reduced-motion: reduce)': 'none',
    },
  },
})
