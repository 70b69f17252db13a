import * as stylex from '@stylexjs/stylex'
import { useState, type ComponentProps } from 'react'
import { joinClassNames } from '../styles/class-names.ts'
import { motionTokens, spaceTokens } from '../tokens/tokens.stylex.ts'
import { visuallyHidden } from '../type/text-styles.ts'

type RollingNumberProps = Omit<ComponentProps<'span'>, 'children'> & { readonly value: number }

/** A number that rolls to its next value: upwards when it grows. */
export function RollingNumber({ value, className, ...rest }: RollingNumberProps) {
  const [{ current, previous }, setRoll] = useState<Roll>({ current: value })
  if (!Object.is(value, current)) setRoll({ current: value, previous: current })
  const direction = previous !== undefined && current > previous ? 'up' : 'down'
  const endRoll = () => setRoll(roll => (Object.is(roll.current, current) ? { current } : roll))
  const { className: own } = stylex.props(styles.root)
  return (
    <span {...rest} className={joinClassNames(own, className)}>
      <span {...stylex.props(visuallyHidden)}>{`${current}`}</span>
      {previous !== undefined && (
        <span
          key={`${previous} ${current}`}
          aria-hidden="true"
          {...stylex.props(styles.rolling, styles.leaving, leaving[direction])}
          onAnimationEnd={endRoll}
        >
          {`${previous}`}
        </span>
      )}
      <span
        key={current}
        aria-hidden="true"
        {...stylex.props(previous !== undefined && [styles.rolling, entering[direction]])}
      >
        {`${current}`}
      </span>
    </span>
  )
}

type Roll = { readonly current: number; readonly previous?: number }

const CALM = '@media (prefers-reduced-motion: reduce)'
const CALM_BY_CHOICE = ':is(.reduce-motion *)'

const above = { opacity: 0, translate: `0 calc(${spaceTokens.size2} * -1)` }
const below = { opacity: 0, translate: `0 ${spaceTokens.size2}` }
const toAbove = stylex.keyframes({ to: above })
const toBelow = stylex.keyframes({ to: below })
const fromAbove = stylex.keyframes({ from: above })
const fromBelow = stylex.keyframes({ from: below })

const named = (name: string) => ({ animationName: { default: name, [CALM]: 'none', [CALM_BY_CHOICE]: 'none' } })

const styles = stylex.create({
  root: {
    display: 'inline-flex',
    fontVariantNumeric: 'tabular-nums',
    overflow: 'hidden',
    position: 'relative',
    verticalAlign: 'text-bottom',
  },
  rolling: {
    animationDuration: motionTokens.durationStandard,
    animationTimingFunction: motionTokens.easingStandard,
  },
  leaving: {
    animationFillMode: 'forwards',
    display: { default: null, [CALM]: 'none', [CALM_BY_CHOICE]: 'none' },
    insetBlockStart: 0,
    insetInlineStart: 0,
    position: 'absolute',
  },
})

const leaving = stylex.create({ up: named(toAbove), down: named(toBelow) })
const entering = stylex.create({ up: named(fromBelow), down: named(fromAbove) })
