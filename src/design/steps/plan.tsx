import * as stylex from '@stylexjs/stylex'
import type { ComponentProps } from 'react'
import { MwIcon } from '../icons/icon.tsx'
import { GenerativeLoader } from '../indicators/generative-loader.tsx'
import { MwProgressIndicator, MwProgressTrack, Progress } from '../indicators/progress.tsx'
import { joinClassNames } from '../styles/class-names.ts'
import { styled } from '../styles/styled.tsx'
import { colorTokens, cornerTokens, iconSizeTokens, spaceTokens } from '../tokens/tokens.stylex.ts'
import { textEmphasis, visuallyHidden } from '../type/text-styles.ts'
import { typography } from '../type/typography.ts'

/** What a bot is going to do, in order. */
export const MwMessageStepList = styled('ol', () => stylex.props(styles.list))

type StepState = 'pending' | 'active' | 'queued' | 'done'

export function MwMessageStep({
  state = 'pending',
  className,
  children,
  ...rest
}: ComponentProps<'li'> & { readonly state?: StepState }) {
  const isNext = state === 'active' || state === 'queued'
  const { className: own } = stylex.props(typography.metadata, styles.step, isNext && styles.next)
  return (
    <li aria-current={state === 'active' ? 'step' : undefined} {...rest} className={joinClassNames(own, className)}>
      <span aria-hidden="true" {...stylex.props(styles.mark, marks[state])}>
        <StepMark state={state} />
      </span>
      <span>
        {children}
        <span {...stylex.props(visuallyHidden)}>{SUFFIXES[state]}</span>
      </span>
    </li>
  )
}

function StepMark({ state }: { readonly state: StepState }) {
  if (state === 'done') return <MwIcon name="check" />
  if (state === 'queued') return <MwIcon name="circleDashed" />
  if (state === 'active') return <GenerativeLoader size="small" />
  return <span {...stylex.props(styles.dot)} />
}

type StepProgressProps = Omit<ComponentProps<typeof Progress>, 'children' | 'value' | 'max'> & {
  readonly done: number
  readonly total: number
}

export const MwMessageStepProgress = ({ done, total, ...rest }: StepProgressProps) => (
  <Progress aria-hidden="true" {...rest} value={done} max={Math.max(total, 1)}>
    <MwProgressTrack>
      <MwProgressIndicator />
    </MwProgressTrack>
  </Progress>
)

export const MwMessagePlanTitle = styled('p', () => stylex.props(typography.metadata, textEmphasis, styles.title))

const SUFFIXES = { done: ', done', active: ', in progress', queued: ', not started', pending: '' }

const styles = stylex.create({
  list: {
    display: 'flex',
    flexDirection: 'column',
    gap: spaceTokens.size1,
    listStyle: 'none',
    margin: 0,
    padding: 0,
  },
  step: {
    alignItems: 'center',
    color: colorTokens.textMuted,
    display: 'flex',
    gap: spaceTokens.size2,
    position: 'relative',
  },
  next: { color: colorTokens.textDefault },
  mark: {
    alignItems: 'center',
    display: 'flex',
    flexShrink: 0,
    height: iconSizeTokens.sizeWidthMedium,
    justifyContent: 'center',
    width: iconSizeTokens.sizeWidthMedium,
  },
  dot: {
    backgroundColor: 'currentColor',
    borderRadius: cornerTokens.cornerFull,
    height: spaceTokens.size1,
    width: spaceTokens.size1,
  },
  title: { color: colorTokens.textMuted, margin: 0 },
})

const marks = stylex.create({
  done: { color: colorTokens.textSuccess },
  queued: { color: colorTokens.textMuted },
  active: { color: colorTokens.textAccent },
  pending: {},
})
