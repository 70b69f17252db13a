import * as stylex from '@stylexjs/stylex'
import type { ReactElement, ReactNode } from 'react'
import { type IconName, MwIcon } from '#design/icons/icon.tsx'
import { focusStyles } from '#design/styles/focus-styles.ts'
import { colorTokens, cornerTokens, dimensionTokens, motionTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { typography } from '#design/type/typography.ts'
import { CollapsiblePanel, CollapsibleRoot, CollapsibleTrigger } from '#kit/overlays/collapsible/collapsible-parts.ts'

type CollapsibleSectionProps = {
  readonly label: string
  /** What screen readers call the section, when the label isn't enough. */
  readonly 'aria-label'?: string
  /** By its name, or drawn already. */
  readonly icon?: IconName | ReactElement
  readonly count?: number
  /** Stands at the end of the header, and doesn't fold the section. */
  readonly action?: ReactNode
  /** The header is a band across the whole width. */
  readonly band?: boolean
  readonly defaultOpen?: boolean
  readonly children?: ReactNode
}

/** A part of a project's screens that folds away below its header. */
export function CollapsibleSection(props: CollapsibleSectionProps) {
  const { label, 'aria-label': name = label, icon, count, action, band = false, defaultOpen = true, children } = props
  const chevron = <MwIcon name="chevronDown" size="small" {...stylex.props(styles.chevron)} />
  return (
    <CollapsibleRoot render={<section />} aria-label={name} defaultOpen={defaultOpen} className={section}>
      <div {...stylex.props(styles.header, band && styles.bandHeader)}>
        <CollapsibleTrigger className={band ? bandTrigger : trigger}>
          {band && chevron}
          {typeof icon === 'string' ? <MwIcon name={icon} size="small" /> : icon}
          <span {...stylex.props(styles.label)}>{label}</span>
          {count !== undefined && <span {...stylex.props(styles.count)}>{band ? count : `· ${count}`}</span>}
          {!band && chevron}
        </CollapsibleTrigger>
        {action && <div {...stylex.props(styles.action)}>{action}</div>}
      </div>
      <CollapsiblePanel {...stylex.props(styles.panel)}>{children}</CollapsiblePanel>
    </CollapsibleRoot>
  )
}

const styles = stylex.create({
  section: { display: 'grid', minWidth: 0 },
  header: { alignItems: 'center', display: 'flex', gap: spaceTokens.size2, minWidth: 0 },
  bandHeader: {
    backgroundColor: colorTokens.backgroundNeutralTintFaint,
    borderRadius: cornerTokens.cornerMedium,
    paddingInlineEnd: spaceTokens.size2,
  },
  trigger: {
    alignItems: 'center',
    backgroundColor: { default: 'transparent', ':hover': colorTokens.backgroundNeutralTint },
    borderRadius: cornerTokens.cornerMedium,
    borderStyle: 'none',
    color: { default: colorTokens.textMuted, ':hover': colorTokens.textDefault },
    cursor: 'pointer',
    display: 'flex',
    gap: spaceTokens.size1_5,
    maxWidth: '100%',
    minHeight: dimensionTokens.heightSmall,
    minWidth: 0,
    paddingBlock: 0,
    paddingInline: spaceTokens.size2,
  },
  bandTrigger: { color: colorTokens.textDefault, flexGrow: 1, minHeight: dimensionTokens.heightMedium },
  label: { minWidth: 0, overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' },
  count: { color: colorTokens.textMuted, flexShrink: 0, fontVariantNumeric: 'tabular-nums', whiteSpace: 'nowrap' },
  chevron: {
    rotate: { default: '-90deg', ':is([data-open] > *)': '0deg' },
    transitionDuration: motionTokens.durationFast,
    transitionProperty: 'rotate',
    transitionTimingFunction: motionTokens.easingStandard,
  },
  action: { alignItems: 'center', display: 'flex', flexShrink: 0, gap: spaceTokens.size1, marginInlineStart: 'auto' },
  panel: { minWidth: 0 },
})

const { className: section } = stylex.props(styles.section)
const { className: trigger } = stylex.props(typography.label, focusStyles.ring, styles.trigger)
const { className: bandTrigger } = stylex.props(typography.label, focusStyles.ring, styles.trigger, styles.bandTrigger)
