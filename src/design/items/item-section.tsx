import * as stylex from '@stylexjs/stylex'
import type { ComponentProps } from 'react'
import { CollapsibleRoot, CollapsibleTrigger } from '#kit/overlays/collapsible/collapsible-parts.ts'
import { MwIcon } from '../icons/icon.tsx'
import { mergeClassName } from '../styles/class-names.ts'
import { focusStyles } from '../styles/focus-styles.ts'
import { colorTokens, cornerTokens, dimensionTokens, motionTokens, spaceTokens } from '../tokens/tokens.stylex.ts'
import { typography } from '../type/typography.ts'
import { truncateText } from './item.tsx'

/** Items that can be folded away: it holds an `MwItemFoldTrigger` and a panel. */
export const MwItemSection = ({ className, ...rest }: ComponentProps<typeof CollapsibleRoot>) => (
  <CollapsibleRoot render={<section />} {...rest} className={mergeClassName(section, className)} />
)

type TriggerProps = ComponentProps<typeof CollapsibleTrigger> & {
  /** How many items there are. */
  readonly count?: number
}

export function MwItemFoldTrigger({ count, className, children, ...rest }: TriggerProps) {
  return (
    <CollapsibleTrigger {...rest} className={mergeClassName(trigger, className)}>
      {state => (
        <>
          {truncateText(typeof children === 'function' ? children(state) : children)}
          {count !== undefined && <span {...stylex.props(styles.count)}>· {count}</span>}
          <MwIcon name="chevronDown" size="small" {...stylex.props(styles.chevron)} />
        </>
      )}
    </CollapsibleTrigger>
  )
}

const styles = stylex.create({
  section: { display: 'grid', minWidth: 0 },
  trigger: {
    alignItems: 'center',
    backgroundColor: { default: 'transparent', ':is(:hover, [data-preview~="hover"])': colorTokens.backgroundMuted },
    borderRadius: cornerTokens.cornerMedium,
    borderStyle: 'none',
    color: { default: colorTokens.textMuted, ':is(:hover, [data-preview~="hover"])': colorTokens.textDefault },
    cursor: 'pointer',
    display: 'flex',
    gap: spaceTokens.size1_5,
    marginBlock: 0,
    marginInlineEnd: 'auto',
    marginInlineStart: `calc(${spaceTokens.size1} * -1)`,
    maxWidth: '100%',
    minHeight: dimensionTokens.heightSmall,
    paddingBlock: 0,
    paddingInline: spaceTokens.size3,
  },
  count: { flexShrink: 0, fontVariantNumeric: 'tabular-nums', whiteSpace: 'nowrap' },
  chevron: {
    rotate: { default: null, ':is([data-open] > *)': '180deg' },
    transitionDuration: motionTokens.durationFast,
    transitionProperty: 'rotate',
    transitionTimingFunction: motionTokens.easingStandard,
  },
})

const { className: section } = stylex.props(styles.section)
const { className: trigger } = stylex.props(typography.label, focusStyles.ring, styles.trigger)
