import * as stylex from '@stylexjs/stylex'
import type { ComponentProps } from 'react'
import { CheckboxIndicator, CheckboxRoot } from '#kit/controls/checkbox/checkbox-parts.tsx'
import { fieldStyles } from '../fields/field-styles.ts'
import { indicatorStyle } from '../menus/choice-styles.ts'
import { mergeClassName } from '../styles/class-names.ts'
import { focusStyles } from '../styles/focus-styles.ts'
import { materialTokens } from '../tokens/component-tokens.stylex.ts'
import {
  checkboxSizeTokens,
  colorTokens,
  cornerTokens,
  dimensionTokens,
  motionTokens,
  spaceTokens,
  strokeTokens,
} from '../tokens/tokens.stylex.ts'

type CheckboxProps = ComponentProps<typeof CheckboxRoot> & { readonly variant?: 'neutral' | 'accent' }

/** Holds a `MwCheckboxIndicator`. */
export function Checkbox({ variant = 'neutral', className, ...rest }: CheckboxProps) {
  const { className: own } = stylex.props(
    focusStyles.ring,
    fieldStyles.invalid,
    fieldStyles.disabled,
    styles.box,
    variant === 'accent' && styles.accent,
  )
  return <CheckboxRoot {...rest} className={mergeClassName(own, className)} />
}

const CHECK = 'm4 8.5 2.5 2.5 5.5-6'
const DASH = 'M4.5 8h7'

/** The mark, which draws itself. */
export const MwCheckboxIndicator = ({ className, children, ...rest }: ComponentProps<typeof CheckboxIndicator>) => (
  <CheckboxIndicator {...rest} className={mergeClassName(indicator, className)}>
    {children ??
      (({ indeterminate }) => (
        <svg viewBox="0 0 16 16" aria-hidden="true" {...stylex.props(styles.mark)}>
          <path d={indeterminate ? DASH : CHECK} pathLength={1} {...stylex.props(styles.stroke)} />
        </svg>
      ))}
  </CheckboxIndicator>
)

const ENABLED = ':not(:disabled, [data-disabled]:not([data-disabled="false"]))'
const DISABLED = ':is(:disabled, [data-disabled]:not([data-disabled="false"]))'
const ON = ':is([data-checked], [data-indeterminate])'
const HOVERED = `:is(:hover, [data-preview~="hover"])${ENABLED}`
const HOVERED_ON = `:is([data-checked], [data-indeterminate]):is(:hover, [data-preview~="hover"])${ENABLED}`
const HOVERED_OFF = `:is([data-unchecked])${HOVERED}`
const RESTING_ON = `${ON}:not(:hover:not(:disabled, [data-disabled]), [data-preview~="hover"])`
const DOWN = `:is(:active, [data-preview~="active"])${ENABLED}`
const DRAWING = ':has([data-starting-style])'

const styles = stylex.create({
  box: {
    // The pointer target around it.
    '::after': {
      content: '""',
      inset: `min(0px, calc((100% - ${dimensionTokens.heightHitArea}) / 2))`,
      position: 'absolute',
    },
    // A ring that runs out when it is checked.
    '::before': {
      borderRadius: cornerTokens.cornerSmall,
      boxShadow: {
        default: `0 0 0 ${spaceTokens.size1} transparent`,
        [DRAWING]: `0 0 0 0 ${colorTokens.backgroundStrong}`,
      },
      content: '""',
      inset: `calc(${strokeTokens.widthHairline} * -1)`,
      pointerEvents: 'none',
      position: 'absolute',
      transitionDuration: { default: motionTokens.durationEmphasis, [DRAWING]: '0s' },
      transitionProperty: 'box-shadow',
    },
    WebkitTapHighlightColor: 'transparent',
    alignItems: 'center',
    backgroundColor: {
      default: materialTokens.fieldRest,
      [HOVERED_OFF]: materialTokens.fieldHover,
      [RESTING_ON]: colorTokens.backgroundStrong,
      [HOVERED_ON]: colorTokens.backgroundStrongHover,
    },
    borderColor: {
      default: colorTokens.borderInput,
      [ON]: 'transparent',
      ':is([data-unchecked][aria-invalid="true"])': colorTokens.textDestructive,
    },
    borderRadius: cornerTokens.cornerSmall,
    borderStyle: 'solid',
    borderWidth: strokeTokens.widthHairline,
    color: colorTokens.textOnInverse,
    cursor: { default: 'pointer', [DISABLED]: 'not-allowed' },
    display: 'inline-flex',
    flexShrink: 0,
    height: checkboxSizeTokens.sizeWidthDefault,
    justifyContent: 'center',
    margin: 0,
    padding: 0,
    position: 'relative',
    scale: { default: 'none', [DOWN]: 0.9 },
    transitionDuration: {
      default: `${motionTokens.durationFast}, ${motionTokens.durationFast}, ${motionTokens.durationFast}, ${motionTokens.durationEmphasis}`,
      [DOWN]: motionTokens.durationFast,
    },
    transitionProperty: 'background-color, border-color, box-shadow, scale',
    transitionTimingFunction: {
      default: `${motionTokens.easingStandard}, ${motionTokens.easingStandard}, ${motionTokens.easingStandard}, ${motionTokens.easingSpring}`,
      [DOWN]: motionTokens.easingStandard,
    },
    width: checkboxSizeTokens.sizeWidthDefault,
  },
  accent: {
    backgroundColor: {
      default: materialTokens.fieldRest,
      [HOVERED_OFF]: materialTokens.fieldHover,
      [ON]: colorTokens.backgroundAccent,
    },
    color: colorTokens.textOnAccent,
  },
  indicator: { alignItems: 'center', display: 'flex', height: '100%', justifyContent: 'center', width: '100%' },
  mark: {
    fill: 'none',
    height: '100%',
    stroke: 'currentColor',
    strokeLinecap: 'round',
    strokeLinejoin: 'round',
    strokeWidth: 2,
    width: '100%',
  },
  stroke: {
    strokeDasharray: 1,
    strokeDashoffset: { default: 0, ':is([data-starting-style] *)': '1px' },
    transitionDuration: motionTokens.durationEmphasis,
    transitionProperty: 'stroke-dashoffset',
    transitionTimingFunction: motionTokens.easingStandard,
  },
})

const { className: indicator } = stylex.props(styles.indicator, indicatorStyle)
