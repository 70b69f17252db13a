import * as stylex from '@stylexjs/stylex'
import type { ComponentProps, MouseEvent, ReactNode } from 'react'
import { eventInputType } from '#kit/core/input/modality.ts'
import { withSource } from '#kit/core/state/change-source.ts'
import { CollapsiblePanel, CollapsibleTrigger } from '#kit/overlays/collapsible/collapsible-parts.ts'
import { MwIcon } from '../icons/icon.tsx'
import { joinClassNames, mergeClassName } from '../styles/class-names.ts'
import { stretchedStyles } from '../styles/stretched-styles.ts'
import { calloutMarker } from '../tokens/markers.stylex.ts'
import { colorTokens, cornerTokens, motionTokens } from '../tokens/tokens.stylex.ts'

/** What is always seen of a line that opens. A press anywhere on it, but for its links, presses its `LineTrigger`. */
export const LineHead = ({ className, ...rest }: ComponentProps<'div'>) => (
  // oxlint-disable-next-line jsx-a11y/click-events-have-key-events, jsx-a11y/no-static-element-interactions -- keys press the button
  <div {...rest} onMouseDown={noteSelection} onClick={pressTrigger} className={joinClassNames(head, className)} />
)

/** A selected text that is pressed stays selected until after the click. */
let selectedBefore = ''
const noteSelection = () => void (selectedBefore = String(getSelection()))

function pressTrigger({ target, currentTarget, nativeEvent }: MouseEvent) {
  const isOnControl = target instanceof Element && target.closest('a, button') !== null
  const selected = String(getSelection())
  const isSelecting = selected !== '' && selected !== selectedBefore
  if (isOnControl || isSelecting) return
  const trigger = currentTarget.querySelector<HTMLElement>(TRIGGER)
  withSource(eventInputType(nativeEvent), () => trigger?.click())
}

const TRIGGER = '[data-slot="collapsible-trigger"]'

type TriggerProps = Omit<ComponentProps<typeof CollapsibleTrigger>, 'children' | 'className' | 'aria-labelledby'> & {
  /** The id of the line's text. */
  readonly labelId: string
}

/** Stands at the end of the text and doesn't hold it: links in a button couldn't be reached. */
export const LineTrigger = ({ labelId, ...rest }: TriggerProps) => (
  <CollapsibleTrigger {...rest} aria-labelledby={labelId} className={trigger}>
    <LineChevron />
  </CollapsibleTrigger>
)

/** Points down while the line is closed, and up while it is open. */
export const LineChevron = () => <MwIcon name="chevron" size="small" {...stylex.props(styles.chevron)} />

type PanelProps = Omit<ComponentProps<typeof CollapsiblePanel>, 'children'> & { readonly children?: ReactNode }

/** Grows out of its line. */
export const LinePanel = ({ className, ...rest }: PanelProps) => (
  <CollapsiblePanel {...rest} className={mergeClassName(panel, className)} />
)

const HOVERED = ':is(:hover, [data-preview~="hover"])'

const styles = stylex.create({
  head: {
    '--mw-line-tint': {
      default: colorTokens.backgroundNeutralTintFaint,
      [stylex.when.ancestor(':is(*)', calloutMarker)]: 'color-mix(in oklab, currentColor 8%, transparent)',
    },
    backgroundColor: { default: 'transparent', [HOVERED]: 'var(--mw-line-tint)' },
    borderRadius: cornerTokens.cornerMedium,
    cursor: 'pointer',
    position: 'relative',
    transitionDuration: motionTokens.durationFast,
    transitionProperty: 'background-color',
  },
  // Its focus ring goes around the line.
  trigger: { '::after': { pointerEvents: 'none' } },
  chevron: {
    rotate: { default: '90deg', ':is([aria-expanded="true"] > *)': '-90deg' },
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

const { className: head } = stylex.props(styles.head)
const { className: trigger } = stylex.props(stretchedStyles.over, styles.trigger)
const { className: panel } = stylex.props(styles.panel)
