import * as stylex from '@stylexjs/stylex'
import { type ReactNode, useEffect, useEffectEvent, useRef } from 'react'
import { attachHold } from '#kit/behaviours/hold.ts'
import { isAgentSource } from '#kit/core/state/change-source.ts'
import { colorTokens, motionTokens } from '../tokens/tokens.stylex.ts'
import { mwWrapButtonText } from './button-text.tsx'
import { Button, type ButtonProps } from './button.tsx'

const HOLD_MS = 1200

type HoldButtonProps = Omit<ButtonProps, 'children'> & {
  readonly onHold: () => void
  /** Milliseconds that it must be held. */
  readonly delay?: number
  readonly children?: ReactNode
}

/** For what can't be undone: it acts only after it was held for a while. An agent can't hold it, and is asked about. */
export function HoldButton({ onHold, delay = HOLD_MS, onClick, children, ...rest }: HoldButtonProps) {
  const inside = useRef<HTMLSpanElement>(null)
  const held = useEffectEvent(onHold)
  useEffect(() => {
    const button = inside.current?.parentElement
    if (!button) return undefined
    return attachHold(button, { delay, disabled: () => button.matches(INACTIVE), onHold: () => held() })
  }, [delay])
  return (
    <Button {...rest} onClick={(...pressed) => (isAgentSource() ? onHold() : onClick?.(...pressed))}>
      <span ref={inside} aria-hidden="true" {...stylex.props(styles.fill)} />
      <span {...stylex.props(styles.content)}>{mwWrapButtonText(children, true)}</span>
    </Button>
  )
}

const INACTIVE = ':disabled, [data-disabled]:not([data-disabled="false"]), [aria-busy="true"]'

const HELD = ':is([data-holding] *, [data-held] *)'
const IDLE_FROM_RIGHT = ':dir(rtl):not([data-holding] *, [data-held] *)'

const styles = stylex.create({
  fill: {
    backgroundColor: colorTokens.backgroundNeutralTintHover,
    borderRadius: 'inherit',
    clipPath: { default: 'inset(0 100% 0 0)', [HELD]: 'inset(0)', [IDLE_FROM_RIGHT]: 'inset(0 0 0 100%)' },
    inset: 0,
    pointerEvents: 'none',
    position: 'absolute',
    transitionDuration: { default: motionTokens.durationFast, [HELD]: 'var(--hold-delay)' },
    transitionProperty: 'clip-path, visibility',
    transitionTimingFunction: { default: motionTokens.easingExit, [HELD]: 'linear' },
    visibility: { default: 'hidden', [HELD]: 'visible' },
  },
  content: {
    alignItems: 'center',
    display: 'inline-flex',
    gap: 'inherit',
    justifyContent: 'center',
    minWidth: 0,
    position: 'relative',
  },
})
