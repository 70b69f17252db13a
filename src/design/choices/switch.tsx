import * as stylex from '@stylexjs/stylex'
import { type ComponentProps, useState } from 'react'
import { SwitchRoot, SwitchThumb } from '#kit/controls/checkbox/checkbox-parts.tsx'
import { fieldStyles } from '../fields/field-styles.ts'
import { mergeClassName } from '../styles/class-names.ts'
import { focusStyles } from '../styles/focus-styles.ts'
import { styled } from '../styles/styled.tsx'
import {
  colorTokens,
  cornerTokens,
  dimensionTokens,
  motionTokens,
  strokeTokens,
  switchSizeTokens,
} from '../tokens/tokens.stylex.ts'

type RootProps = ComponentProps<typeof SwitchRoot>
type SwitchProps = Omit<RootProps, 'onCheckedChange'> & {
  /**
   * May answer a promise. The switch moves at once then, and goes back if that fails or gives false; until the page gives
   * it another state, it shows what was chosen.
   */
  readonly onCheckedChange?: (...change: Parameters<NonNullable<RootProps['onCheckedChange']>>) => unknown
}

/** Holds a `MwSwitchThumb`. */
export function Switch({ className, checked, onCheckedChange, ...rest }: SwitchProps) {
  const [chosen, setChosen] = useState<{ readonly before: typeof checked; readonly value: boolean }>()
  if (chosen && chosen.before !== checked) setChosen(undefined)
  const change: RootProps['onCheckedChange'] = (value, ...rest) => {
    const answer = onCheckedChange?.(value, ...rest)
    if (!(answer instanceof Promise)) return
    const choice = { before: checked, value }
    const goBack = () => setChosen(latest => (latest === choice ? undefined : latest))
    setChosen(choice)
    answer.then(isDone => isDone !== false || goBack(), goBack)
  }
  return (
    <SwitchRoot
      {...rest}
      checked={chosen ? chosen.value : checked}
      onCheckedChange={change}
      className={mergeClassName(track, className)}
    />
  )
}

export const MwSwitchThumb = styled(SwitchThumb, () => stylex.props(styles.thumb))

const ENABLED = ':not(:disabled, [data-disabled]:not([data-disabled="false"]))'
const DISABLED = ':is(:disabled, [data-disabled]:not([data-disabled="false"]))'
const HOVERED_ON = `:is([data-checked]:is(:hover, [data-preview~="hover"]))${ENABLED}`
const HOVERED_OFF = `:is([data-unchecked]:is(:hover, [data-preview~="hover"]))${ENABLED}`
const RESTING_ON = `:is([data-checked]):not(:hover:not(:disabled, [data-disabled]), [data-preview~="hover"])`

const HELD = `:is([data-slot="switch"]:is(:active, [data-preview~="active"])${ENABLED} *)`
const HELD_ON = `:is([data-checked])${HELD}`
const HELD_OFF = `:is([data-unchecked])${HELD}`
/** How far the thumb stretches to each side; not at all for people who want less motion. */
const STRETCH = '(0.15 * var(--mw-motion-scale, 1))'

const THUMB = switchSizeTokens.sizeWidthThumb
const INNER_HEIGHT = `(${switchSizeTokens.sizeHeightDefault} - 2 * ${strokeTokens.widthHairline})`
const INNER_WIDTH = `(${switchSizeTokens.sizeWidthDefault} - 2 * ${strokeTokens.widthHairline})`
/** Between the thumb and the track's edge. */
const GAP = `(${INNER_HEIGHT} - ${THUMB}) / 2`
const WAY = `(${INNER_WIDTH} - ${THUMB} - 2 * ${GAP})`
const FORWARD = 'var(--mw-switch-forward)'

const styles = stylex.create({
  track: {
    '::after': {
      content: '""',
      insetBlock: `min(0px, calc((100% - ${dimensionTokens.heightHitArea}) / 2))`,
      insetInline: 0,
      position: 'absolute',
    },
    WebkitTapHighlightColor: 'transparent',
    alignItems: 'center',
    backgroundColor: {
      default: colorTokens.backgroundTrack,
      [HOVERED_OFF]: colorTokens.backgroundTrackHover,
      [RESTING_ON]: colorTokens.backgroundStrong,
      [HOVERED_ON]: colorTokens.backgroundStrongHover,
    },
    borderColor: { default: colorTokens.borderInput, ':is([data-checked])': 'transparent' },
    borderRadius: cornerTokens.cornerFull,
    borderStyle: 'solid',
    borderWidth: strokeTokens.widthHairline,
    cursor: { default: 'pointer', [DISABLED]: 'not-allowed' },
    display: 'inline-flex',
    flexShrink: 0,
    height: switchSizeTokens.sizeHeightDefault,
    margin: 0,
    padding: 0,
    position: 'relative',
    transitionDuration: motionTokens.durationFast,
    transitionProperty: 'background-color, border-color, box-shadow',
    transitionTimingFunction: motionTokens.easingStandard,
    width: switchSizeTokens.sizeWidthDefault,
  },
  thumb: {
    '--mw-switch-forward': { default: '1', ':is(:dir(rtl))': '-1' },
    backgroundColor: {
      default: colorTokens.backgroundThumbUnchecked,
      ':is([data-checked])': colorTokens.backgroundThumbChecked,
      '@media (forced-colors: active)': 'ButtonText',
    },
    borderRadius: cornerTokens.cornerFull,
    height: THUMB,
    insetBlockStart: `calc(${GAP})`,
    insetInlineStart: `calc(${GAP})`,
    position: 'absolute',
    // While it is pressed it stretches towards its other place.
    scale: { default: 'none', [HELD]: `calc(1 + 2 * ${STRETCH}) 1` },
    transitionDuration: {
      default: `${motionTokens.durationFast}, ${motionTokens.durationEmphasis}, ${motionTokens.durationEmphasis}`,
      [HELD]: motionTokens.durationFast,
    },
    transitionProperty: 'background-color, scale, translate',
    transitionTimingFunction: {
      default: `${motionTokens.easingStandard}, ${motionTokens.easingSpring}, ${motionTokens.easingSpring}`,
      [HELD]: motionTokens.easingStandard,
    },
    translate: {
      default: '0px',
      ':is([data-checked])': `calc(${FORWARD} * ${WAY})`,
      [HELD_OFF]: `calc(${FORWARD} * ${STRETCH} * ${THUMB})`,
      [HELD_ON]: `calc(${FORWARD} * (${WAY} - ${STRETCH} * ${THUMB}))`,
    },
    width: THUMB,
  },
})

const { className: track } = stylex.props(focusStyles.ring, fieldStyles.invalid, fieldStyles.disabled, styles.track)
