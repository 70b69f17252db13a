import * as stylex from '@stylexjs/stylex'
import type { ComponentProps, ReactNode } from 'react'
import { CollapsiblePanel, CollapsibleTrigger } from '#kit/overlays/collapsible/collapsible-parts.ts'
import { MwIcon } from '../icons/icon.tsx'
import { mergeClassName } from '../styles/class-names.ts'
import { focusStyles } from '../styles/focus-styles.ts'
import { calloutMarker } from '../tokens/markers.stylex.ts'
import { colorTokens, cornerTokens, motionTokens } from '../tokens/tokens.stylex.ts'

type TriggerProps = Omit<ComponentProps<typeof CollapsibleTrigger>, 'children' | 'aria-labelledby'> & {
  /** The id of the text that it lies on. */
  readonly labelId: string
}

/**
 * The button of a line that opens. It lies over the whole line, so that the text below can still hold links; what lies
 * above it must let the pointer through.
 */
export const LineTrigger = ({ labelId, className, ...rest }: TriggerProps) => (
  <CollapsibleTrigger {...rest} aria-labelledby={labelId} className={mergeClassName(trigger, className)} />
)

/** Points down while the line is closed, and up while it is open. */
export const LineChevron = () => <MwIcon name="chevron" size="small" {...stylex.props(styles.chevron)} />

type PanelProps = Omit<ComponentProps<typeof CollapsiblePanel>, 'children'> & { readonly children?: ReactNode }

/** Grows out of its line. */
export const LinePanel = ({ className, ...rest }: PanelProps) => (
  <CollapsiblePanel {...rest} className={mergeClassName(panel, className)} />
)

const HOVERED = ':is(:hover, [data-preview~="hover"])'
/** The trigger stands in the same line, before the chevron. */
const OPEN = ':is([aria-expanded="true"] ~ *, [aria-expanded="true"] ~ * *, [aria-expanded="true"] > *)'

const styles = stylex.create({
  trigger: {
    '--mw-line-tint': {
      default: colorTokens.backgroundNeutralTintFaint,
      [stylex.when.ancestor(':is(*)', calloutMarker)]: 'color-mix(in oklab, currentColor 8%, transparent)',
    },
    backgroundColor: { default: 'transparent', [HOVERED]: 'var(--mw-line-tint)' },
    borderRadius: cornerTokens.cornerMedium,
    borderStyle: 'none',
    color: 'inherit',
    cursor: 'pointer',
    height: '100%',
    inset: 0,
    margin: 0,
    padding: 0,
    position: 'absolute',
    transitionDuration: motionTokens.durationFast,
    transitionProperty: 'background-color',
    width: '100%',
  },
  chevron: {
    rotate: { default: '90deg', [OPEN]: '-90deg' },
    transitionDuration: motionTokens.durationFast,
    transitionProperty: 'rotate',
    transitionTimingFunction: motionTokens.easingStandard,
    // Centred on the capitals, where it stands in a text.
    verticalAlign: '-0.17em',
  },
  panel: {
    height: { default: 'var(--collapsible-panel-height)', ':is([data-starting-style], [data-ending-style])': 0 },
    overflow: 'clip',
    transitionDuration: motionTokens.durationStandard,
    transitionProperty: 'height',
    transitionTimingFunction: motionTokens.easingStandard,
  },
})

const { className: trigger } = stylex.props(styles.trigger, focusStyles.ring)
const { className: panel } = stylex.props(styles.panel)
