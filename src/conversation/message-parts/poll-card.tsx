import * as stylex from '@stylexjs/stylex'
import { useEffect, useState } from 'react'
import { LinkButton } from '#design/button/link-button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { focusStyles } from '#design/styles/focus-styles.ts'
import { hairlines } from '#design/styles/hairlines.ts'
import {
  colorTokens,
  cornerTokens,
  dimensionTokens,
  iconSizeTokens,
  motionTokens,
  spaceTokens,
} from '#design/tokens/tokens.stylex.ts'
import { Meta, Text } from '#design/type/text.tsx'
import { typography } from '#design/type/typography.ts'
import { ButtonRoot } from '#kit/controls/button/button-root.tsx'
import { hasVoted, pollShares, type PollView, type PollViewAnswer } from './poll-view.ts'
import { useOwnVote } from './use-own-vote.ts'

type PollCardProps = {
  readonly poll: PollView
  /** Saves a vote. Without it nobody can vote here. */
  readonly onVote?: (answer: number) => Promise<unknown>
  /** Ends the poll for everyone. */
  readonly onClose?: () => unknown
}

/** The question stands in the message's text; these are the answers. */
export function PollCard({ poll, onVote, onClose }: PollCardProps) {
  const { shown, vote } = useOwnVote(poll, onVote)
  const { answers, multi, closed, voters } = shown
  const canVote = onVote !== undefined && !closed
  const withResults = closed || hasVoted(shown)
  const shares = pollShares(shown)
  return (
    <div role="group" aria-label="Poll" {...stylex.props(styles.card)}>
      <Meta>{statusOf(closed, multi, canVote)}</Meta>
      {answers.map((answer, index) => (
        <Answer
          key={index}
          answer={answer}
          share={withResults ? shares[index] : undefined}
          onVote={canVote ? () => void vote(index) : undefined}
        />
      ))}
      <Meta>
        {voters === 1 ? '1 vote' : `${voters} votes`}
        {canVote && !withResults && ' · Vote to see the results'}
        {onClose && !closed && (
          <>
            {' · '}
            <EndButton onClose={onClose} />
          </>
        )}
      </Meta>
    </div>
  )
}

function statusOf(closed: boolean, multi: boolean, canVote: boolean): string {
  if (closed) return 'Poll ended'
  if (!canVote) return 'Saved poll'
  return multi ? 'Pick any' : 'Pick one'
}

type AnswerProps = {
  readonly answer: PollViewAnswer
  /** In per cent; missing while the results aren't shown. */
  readonly share: number | undefined
  readonly onVote: (() => void) | undefined
}

const Answer = ({ answer: { text, count, mine }, share, onVote }: AnswerProps) => (
  <ButtonRoot
    aria-pressed={mine}
    disabled={!onVote}
    data-agent-confirm="Votes in this poll as you"
    onClick={onVote}
    {...stylex.props(answerLook, mine && styles.mine)}
  >
    <span aria-hidden="true" {...stylex.props(styles.bar, mine && styles.ownBar, styles.filled(`${share ?? 0}%`))} />
    <span {...stylex.props(styles.text)}>{text}</span>
    {mine && <MwIcon name="check" {...stylex.props(styles.check)} />}
    {share !== undefined && (
      <Text variant="metadata" muted={!mine} {...stylex.props(styles.count)}>
        {count} · {share}%
      </Text>
    )}
  </ButtonRoot>
)

/** How long a first click waits for the second. */
const CONFIRM_MS = 3000

function EndButton({ onClose }: { readonly onClose: () => unknown }) {
  const [state, setState] = useState<'idle' | 'asking' | 'ending'>('idle')
  useEffect(() => {
    if (state !== 'asking') return undefined
    const timer = setTimeout(() => setState('idle'), CONFIRM_MS)
    return () => clearTimeout(timer)
  }, [state])
  const press = () => {
    if (state === 'idle') return setState('asking')
    setState('ending')
    Promise.try(onClose).catch(() => setState('idle')) // whoever ends polls has said why it failed
  }
  return (
    <LinkButton
      tone={state === 'asking' ? 'destructive' : 'default'}
      disabled={state === 'ending'}
      data-agent-confirm="Ends the poll for everyone"
      onClick={press}
    >
      {LABELS[state]}
    </LinkButton>
  )
}

const LABELS = { idle: 'End poll', asking: 'Click again to end', ending: 'Ending…' } as const

const HOVERED = ':is(:hover, [data-preview~="hover"]):not(:disabled)'

const styles = stylex.create({
  card: {
    display: 'flex',
    flexDirection: 'column',
    gap: spaceTokens.size1_5,
    maxWidth: dimensionTokens.widthContentNarrow,
    paddingBlock: spaceTokens.size1,
  },
  answer: {
    alignItems: 'center',
    backgroundColor: {
      default: colorTokens.backgroundNeutralTintFaint,
      [HOVERED]: colorTokens.backgroundNeutralTint,
    },
    borderRadius: cornerTokens.cornerMedium,
    color: colorTokens.textDefault,
    cursor: { default: 'pointer', ':disabled': 'default' },
    display: 'flex',
    gap: spaceTokens.size2,
    margin: 0,
    minHeight: dimensionTokens.heightLarge,
    overflow: 'hidden',
    paddingBlock: spaceTokens.size1_5,
    paddingInline: spaceTokens.size3,
    position: 'relative',
    textAlign: 'start',
    transitionDuration: motionTokens.durationFast,
    transitionProperty: 'background-color, border-color',
  },
  mine: { borderColor: colorTokens.borderAccent },
  bar: {
    backgroundColor: colorTokens.backgroundNeutralTint,
    insetBlock: 0,
    insetInlineStart: 0,
    position: 'absolute',
    transitionDuration: motionTokens.durationStandard,
    transitionProperty: 'width',
    transitionTimingFunction: motionTokens.easingStandard,
  },
  ownBar: { backgroundColor: colorTokens.backgroundAccentTint },
  filled: (width: string) => ({ width }),
  text: { flexGrow: 1, minWidth: 0, overflowWrap: 'anywhere', position: 'relative' },
  check: { color: colorTokens.textAccent, flexShrink: 0, position: 'relative', width: iconSizeTokens.sizeWidthMedium },
  count: { flexShrink: 0, position: 'relative' },
})

const answerLook = [typography.body, focusStyles.ring, hairlines.around, styles.answer]
