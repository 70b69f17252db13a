import * as stylex from '@stylexjs/stylex'
import type { ComponentProps, ReactNode } from 'react'
import {
  SegmentedControlIndicator,
  SegmentedControlItem,
  SegmentedControlRoot,
} from '#kit/controls/segmented-control/segmented-control-parts.tsx'
import { mergeClassName } from '../styles/class-names.ts'
import { focusStyles } from '../styles/focus-styles.ts'
import { styled } from '../styles/styled.tsx'
import {
  colorTokens,
  cornerTokens,
  dimensionTokens,
  motionTokens,
  opacityTokens,
  spaceTokens,
  strokeTokens,
} from '../tokens/tokens.stylex.ts'
import { typography } from '../type/typography.ts'

type SegmentedControlProps = ComponentProps<typeof SegmentedControlRoot> & {
  readonly size?: 'medium' | 'small'
  /** The indicator goes to the item under the pointer. */
  readonly followHover?: boolean
}

/** A few choices side by side, of which one is taken. */
export function SegmentedControl(props: SegmentedControlProps) {
  const { size = 'medium', followHover, className, children, ...rest } = props
  const { className: own } = stylex.props(typography.body, styles.control, size === 'small' && styles.small)
  const withIndicator = (items: ReactNode) => (
    <>
      <SegmentedControlIndicator followHover={followHover} {...stylex.props(styles.indicator)} />
      {items}
    </>
  )
  return (
    <SegmentedControlRoot {...rest} className={mergeClassName(own, className)}>
      {typeof children === 'function' ? state => withIndicator(children(state)) : withIndicator(children)}
    </SegmentedControlRoot>
  )
}

export const MwSegmentedControlItem = styled(SegmentedControlItem, () =>
  stylex.props(typography.label, focusStyles.ring, styles.item),
)

const VERTICAL = ':is([data-orientation="vertical"])'
const IN_COLUMN = ':is([data-orientation="vertical"] > *)'
const DISABLED = ':is([data-disabled]:not([data-disabled="false"]))'
const HOVERED_OFF = ':is([data-unchecked]:is(:hover, [data-preview~="hover"])):not([data-disabled])'
const STRONG = ':is([data-checked], :hover, [data-preview~="hover"])'
const INNER_CORNER = `calc(${cornerTokens.cornerLarge} - ${spaceTokens.size0_5})`
const rect = (side: string) => `var(--segmented-control-indicator-${side})`

const styles = stylex.create({
  control: {
    alignItems: 'start',
    backgroundColor: colorTokens.backgroundNeutralTint,
    borderRadius: cornerTokens.cornerLarge,
    display: 'inline-flex',
    flexDirection: { default: 'row', [VERTICAL]: 'column' },
    flexShrink: 0,
    gap: spaceTokens.size0_5,
    height: { default: dimensionTokens.heightMedium, [VERTICAL]: 'auto' },
    // The indicator lies behind the items, and in front of what is behind the control.
    isolation: 'isolate',
    maxWidth: '100%',
    opacity: { default: 1, [DISABLED]: opacityTokens.contentDisabled },
    padding: spaceTokens.size0_5,
    position: 'relative',
  },
  small: { height: { default: dimensionTokens.heightSmall, [VERTICAL]: 'auto' } },
  indicator: {
    backgroundColor: `light-dark(${colorTokens.backgroundRaised}, ${colorTokens.backgroundNeutralTintHover})`,
    borderRadius: INNER_CORNER,
    height: rect('height'),
    left: rect('left'),
    opacity: { default: 0, ':is([data-visible])': 1 },
    // Shows where the page's colours don't.
    outlineColor: 'transparent',
    outlineOffset: `calc(${strokeTokens.widthOutline} * -1)`,
    outlineStyle: 'solid',
    outlineWidth: strokeTokens.widthOutline,
    pointerEvents: 'none',
    position: 'absolute',
    top: rect('top'),
    transitionDuration: { default: motionTokens.durationStandard, ':is([data-activation-direction="none"])': '0s' },
    transitionProperty: 'left, top, width, height',
    transitionTimingFunction: motionTokens.easingStandard,
    width: rect('width'),
    zIndex: -1,
  },
  item: {
    WebkitTapHighlightColor: 'transparent',
    alignItems: 'center',
    alignSelf: 'stretch',
    backgroundColor: { default: 'transparent', [HOVERED_OFF]: colorTokens.backgroundNeutralTint },
    borderRadius: INNER_CORNER,
    borderStyle: 'none',
    color: { default: colorTokens.textMuted, [STRONG]: colorTokens.textDefault },
    cursor: { default: 'pointer', [DISABLED]: 'not-allowed' },
    display: 'inline-flex',
    gap: spaceTokens.size1_5,
    justifyContent: 'center',
    margin: 0,
    minWidth: 0,
    // In a disabled control all of it is weaker already.
    opacity: { default: 1, ':is([data-disabled]):not([data-disabled] > *)': opacityTokens.contentDisabled },
    paddingBlock: { default: 0, [IN_COLUMN]: spaceTokens.size1 },
    paddingInline: spaceTokens.paddingControl,
    transitionDuration: motionTokens.durationFast,
    transitionProperty: 'background-color, color',
    userSelect: 'none',
    whiteSpace: 'nowrap',
  },
})
