import * as stylex from '@stylexjs/stylex'
import type { ComponentProps, ReactNode } from 'react'
import {
  MwShellScrollArea,
  MwShellScrollbar,
  MwShellScrollThumb,
  MwShellScrollViewport,
} from '#design/frame/shell-scroll.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { focusStyles } from '#design/styles/focus-styles.ts'
import {
  colorTokens,
  cornerTokens,
  dimensionTokens,
  motionTokens,
  spaceTokens,
  strokeTokens,
} from '#design/tokens/tokens.stylex.ts'
import { Caption } from '#design/type/text.tsx'
import { typography } from '#design/type/typography.ts'
import { CollapsiblePanel, CollapsibleRoot, CollapsibleTrigger } from '#kit/overlays/collapsible/collapsible-parts.ts'
import { ScrollAreaContent } from '#kit/scrolling/scroll-area/scroll-area-parts.tsx'
import { ButtonRoot } from '#kit/controls/button/button-root.tsx'

/** So many rows are shown whole; more scroll. */
const SHORT_LIST = 4

export const TrailColumn = ({ children }: { readonly children: ReactNode }) => (
  <div {...stylex.props(styles.column)}>{children}</div>
)

export const TrailSections = (props: Pick<ComponentProps<'div'>, 'aria-label' | 'children'>) => (
  <div role="group" {...props} {...stylex.props(styles.column, styles.sections)} />
)

type TrailSectionProps = {
  readonly label: string
  readonly count: number
  readonly open: boolean
  readonly onOpenChange: (open: boolean) => void
  /** Another open section shares the column. */
  readonly siblingsOpen?: boolean
  readonly emptyLabel?: string
  readonly children?: ReactNode
}

export function TrailSection(props: TrailSectionProps) {
  const { label, count, open, onOpenChange, siblingsOpen = false, emptyLabel, children } = props
  const isLong = open && count > SHORT_LIST
  const height = !open ? styles.closed : isLong ? [styles.long, siblingsOpen && styles.sharing] : styles.short
  return (
    <CollapsibleRoot open={open} onOpenChange={onOpenChange} {...stylex.props(styles.section, height)}>
      <h3 {...stylex.props(styles.heading)}>
        <CollapsibleTrigger {...stylex.props(typography.navigation, styles.trigger, focusStyles.ring)}>
          <span {...stylex.props(styles.cut)}>{label}</span>
          <span {...stylex.props(styles.count)}>
            <span aria-hidden="true">· </span>
            {count}
          </span>
          <MwIcon name="chevronDown" size="small" {...stylex.props(styles.chevron, !open && styles.turned)} />
        </CollapsibleTrigger>
      </h3>
      <CollapsiblePanel {...stylex.props(styles.panel)}>
        {count > 0 ? (
          <MwShellScrollArea {...stylex.props(styles.area)}>
            <MwShellScrollViewport fade>
              <ScrollAreaContent>
                <ul role="list" {...stylex.props(styles.list)}>
                  {children}
                </ul>
              </ScrollAreaContent>
            </MwShellScrollViewport>
            <MwShellScrollbar>
              <MwShellScrollThumb />
            </MwShellScrollbar>
          </MwShellScrollArea>
        ) : (
          emptyLabel && (
            <Caption as="p" {...stylex.props(styles.empty)}>
              {emptyLabel}
            </Caption>
          )
        )}
      </CollapsiblePanel>
    </CollapsibleRoot>
  )
}

export const TrailRow = ({ children }: { readonly children: ReactNode }) => <li>{children}</li>

type TrailRowButtonProps = {
  readonly mark: ReactNode
  readonly title: string
  readonly caption?: string
  /** At the row's end. */
  readonly end?: string
  readonly current?: boolean
  readonly onClick: () => void
}

export const TrailRowButton = ({ mark, title, caption, end, current = false, onClick }: TrailRowButtonProps) => (
  <ButtonRoot
    aria-current={current || undefined}
    onClick={onClick}
    {...stylex.props(
      typography.navigation,
      styles.row,
      current && styles.currentRow,
      focusStyles.ring,
      styles.ringInside,
    )}
  >
    {mark}
    <span {...stylex.props(styles.texts)}>
      <span title={title} {...stylex.props(styles.cut)}>
        {title}
      </span>
      {caption && <Caption>{caption}</Caption>}
    </span>
    {end && <Caption {...stylex.props(styles.rowEnd)}>{end}</Caption>}
  </ButtonRoot>
)

const styles = stylex.create({
  column: { display: 'flex', flexDirection: 'column', height: '100%', minHeight: 0, minWidth: 0 },
  sections: { flexBasis: 0, flexGrow: 1, gap: spaceTokens.size1, padding: spaceTokens.size2 },
  section: { display: 'flex', flexDirection: 'column', minHeight: 0, minWidth: 0 },
  closed: { flexShrink: 0 },
  short: { flexShrink: 0, maxHeight: '45%' },
  long: { flexBasis: 'auto', flexShrink: 1 },
  sharing: { minHeight: '28%' },
  heading: { flexShrink: 0, margin: 0 },
  trigger: {
    alignItems: 'center',
    backgroundColor: 'transparent',
    borderRadius: cornerTokens.cornerMedium,
    borderStyle: 'none',
    color: colorTokens.textMuted,
    cursor: 'pointer',
    display: 'flex',
    gap: spaceTokens.size1,
    minHeight: dimensionTokens.heightSmall,
    paddingInline: spaceTokens.size2,
    textAlign: 'start',
    width: '100%',
  },
  cut: { minWidth: 0, overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' },
  count: { flexGrow: 1, flexShrink: 0, fontVariantNumeric: 'tabular-nums' },
  chevron: {
    transitionDuration: motionTokens.durationFast,
    transitionProperty: 'rotate',
    transitionTimingFunction: motionTokens.easingStandard,
  },
  turned: { rotate: { default: '-90deg', ':is(:dir(rtl))': '90deg' } },
  panel: { display: { default: 'flex', ':is([hidden])': 'none' }, flexDirection: 'column', minHeight: 0 },
  area: { display: 'flex', flexDirection: 'column', minHeight: 0 },
  list: { listStyle: 'none', margin: 0, padding: 0 },
  empty: { paddingBlock: spaceTokens.size1, paddingInline: spaceTokens.size2 },
  row: {
    alignItems: 'center',
    backgroundColor: { default: 'transparent', ':is(:hover)': colorTokens.backgroundNeutralTint },
    borderRadius: cornerTokens.cornerMedium,
    borderStyle: 'none',
    color: colorTokens.textDefault,
    cursor: 'pointer',
    display: 'flex',
    gap: spaceTokens.size2,
    minHeight: dimensionTokens.heightMedium,
    paddingBlock: spaceTokens.size1,
    paddingInline: spaceTokens.size2,
    textAlign: 'start',
    width: '100%',
  },
  // The list scrolls, and would cut it off.
  ringInside: { outlineOffset: `calc(${strokeTokens.widthOutline} * -1)` },
  currentRow: { backgroundColor: colorTokens.backgroundNeutralTint },
  texts: { display: 'flex', flexDirection: 'column', flexGrow: 1, minWidth: 0 },
  rowEnd: { flexShrink: 0 },
})
