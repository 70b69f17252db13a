import * as stylex from '@stylexjs/stylex'
import type { ComponentProps, ReactNode } from 'react'
import { CollapsiblePanel, CollapsibleRoot, CollapsibleTrigger } from '#kit/overlays/collapsible/collapsible-parts.ts'
import { MwIcon } from '../icons/icon.tsx'
import { mergeClassName } from '../styles/class-names.ts'
import { focusStyles } from '../styles/focus-styles.ts'
import { hairlines } from '../styles/hairlines.ts'
import { styled } from '../styles/styled.tsx'
import {
  colorTokens,
  cornerTokens,
  dimensionTokens,
  iconSizeTokens,
  motionTokens,
  spaceTokens,
  strokeTokens,
} from '../tokens/tokens.stylex.ts'
import { typography } from '../type/typography.ts'

/** A quiet "show more". */
export const Disclosure = styled(CollapsibleRoot, () => stylex.props(styles.root))

type TriggerProps = Omit<ComponentProps<typeof CollapsibleTrigger>, 'children'> & { readonly children?: ReactNode }

export const MwDisclosureTrigger = ({ className, children, ...rest }: TriggerProps) => (
  <CollapsibleTrigger {...rest} className={mergeClassName(trigger, className)}>
    <MwIcon name="chevron" size="small" {...stylex.props(styles.chevron)} />
    <span {...stylex.props(styles.label)}>{children}</span>
  </CollapsibleTrigger>
)

export const MwDisclosurePanel = styled(CollapsiblePanel, () =>
  stylex.props(typography.body, hairlines.around, styles.panel),
)

const OPEN = ':is([data-open] > *)'
const RTL_AND_CLOSED = ':is(:dir(rtl)):not([data-open] > *)'

const styles = stylex.create({
  root: { minWidth: 0 },
  trigger: {
    alignItems: 'center',
    backgroundColor: { default: 'transparent', ':is(:hover, [data-preview~="hover"])': colorTokens.backgroundMuted },
    borderRadius: cornerTokens.cornerMedium,
    borderStyle: 'none',
    color: { default: colorTokens.textMuted, ':is([data-open])': colorTokens.textDefault },
    cursor: 'pointer',
    display: 'flex',
    gap: spaceTokens.size2,
    // The chevron hangs in the gutter.
    marginInline: `calc(${spaceTokens.size2} * -1)`,
    minHeight: dimensionTokens.heightSmall,
    paddingBlock: spaceTokens.size1,
    paddingInline: spaceTokens.size2,
    textAlign: 'start',
    width: `calc(100% + ${spaceTokens.size2} * 2)`,
  },
  chevron: {
    marginInlineStart: `calc(${spaceTokens.size1} * -1)`,
    rotate: { default: '0deg', [OPEN]: '90deg', [RTL_AND_CLOSED]: '180deg' },
    transitionDuration: motionTokens.durationFast,
    transitionProperty: 'rotate',
    transitionTimingFunction: motionTokens.easingStandard,
  },
  label: { flexGrow: 1, minWidth: 0 },
  panel: {
    borderRadius: cornerTokens.cornerLarge,
    marginBlockStart: spaceTokens.size1,
    minWidth: 0,
    paddingBlock: spaceTokens.size3,
    paddingInlineEnd: spaceTokens.size3,
    // Its content stands below the label.
    paddingInlineStart: `calc(${iconSizeTokens.sizeWidthSmall} + ${spaceTokens.size2} - ${spaceTokens.size1} - ${strokeTokens.widthHairline})`,
    width: '100%',
  },
})

const { className: trigger } = stylex.props(typography.body, styles.trigger, focusStyles.ring)
