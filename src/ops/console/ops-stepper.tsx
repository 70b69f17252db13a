import * as stylex from '@stylexjs/stylex'
import type { ComponentProps, KeyboardEvent } from 'react'
import { IconButton } from '#design/button/icon-button.tsx'
import { joinClassNames } from '#design/styles/class-names.ts'
import { focusStyles } from '#design/styles/focus-styles.ts'
import { hairlines } from '#design/styles/hairlines.ts'
import { cornerTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { typography } from '#design/type/typography.ts'
import { roundToStep } from './ops-values.ts'

type OpsStepperProps = Omit<ComponentProps<'div'>, 'children'> & {
  readonly label: string
  readonly value: number
  readonly onValueChange: (value: number) => void
  readonly min?: number
  readonly max?: number
  readonly step?: number
  readonly formatValue?: (value: number) => string
  readonly size?: 'medium' | 'small'
  readonly disabled?: boolean
}

/** A number between two buttons. It holds no value of its own: it shows what the page says. */
export function OpsStepper(props: OpsStepperProps) {
  const { label, value, onValueChange, min = -Infinity, max = Infinity, step = 1, ...others } = props
  const { formatValue = String, size = 'medium', disabled = false, className, ...rest } = others
  const change = (next: number) => onValueChange(Math.max(min, Math.min(max, roundToStep(next, step))))
  const decrease = disabled || value <= min ? undefined : () => change(value - step)
  const increase = disabled || value >= max ? undefined : () => change(value + step)
  const keys: Record<string, (() => void) | undefined> = {
    ArrowUp: increase,
    ArrowRight: increase,
    ArrowDown: decrease,
    ArrowLeft: decrease,
    Home: Number.isFinite(min) ? () => onValueChange(min) : undefined,
    End: Number.isFinite(max) ? () => onValueChange(max) : undefined,
  }
  const onKeyDown = (event: KeyboardEvent) => {
    if (disabled || !Object.hasOwn(keys, event.key)) return
    event.preventDefault()
    keys[event.key]?.()
  }
  const press = (name: string, icon: 'minus' | 'plus', act: (() => void) | undefined) => (
    <IconButton
      icon={icon}
      iconSize="small"
      size={size === 'small' ? 'icon-small' : 'icon'}
      aria-label={`${name} ${label}`}
      disabled={!act}
      onClick={act}
    />
  )
  return (
    <div {...rest} className={joinClassNames(stylex.props(hairlines.around, styles.stepper).className, className)}>
      {press('Decrease', 'minus', decrease)}
      <span
        role="spinbutton"
        tabIndex={disabled ? undefined : 0}
        aria-label={label}
        aria-valuenow={value}
        aria-valuemin={Number.isFinite(min) ? min : undefined}
        aria-valuemax={Number.isFinite(max) ? max : undefined}
        aria-valuetext={formatValue(value)}
        aria-disabled={disabled || undefined}
        onKeyDown={onKeyDown}
        {...stylex.props(typography.code, styles.value, focusStyles.ring)}
      >
        {formatValue(value)}
      </span>
      {press('Increase', 'plus', increase)}
    </div>
  )
}

const styles = stylex.create({
  stepper: {
    alignItems: 'center',
    borderRadius: cornerTokens.cornerMedium,
    display: 'inline-flex',
    whiteSpace: 'nowrap',
  },
  value: {
    borderRadius: cornerTokens.cornerSmall,
    fontVariantNumeric: 'tabular-nums',
    minWidth: '4ch',
    paddingInline: spaceTokens.size1,
    textAlign: 'center',
  },
})
