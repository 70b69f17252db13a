import * as stylex from '@stylexjs/stylex'
import { type ComponentProps, createContext, type ReactElement, type ReactNode, use, useId } from 'react'
import { MwIcon } from '#design/icons/icon.tsx'
import { SmallBadge } from '#design/indicators/badge.tsx'
import { RollingNumber } from '#design/indicators/rolling-number.tsx'
import { MwItemDescription, MwItemMedia } from '#design/items/item.tsx'
import { joinClassNames, mergeClassName } from '#design/styles/class-names.ts'
import { focusStyles } from '#design/styles/focus-styles.ts'
import { hairlines } from '#design/styles/hairlines.ts'
import { styled } from '#design/styles/styled.tsx'
import { colorTokens, cornerTokens, motionTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { typography } from '#design/type/typography.ts'
import { renderElement } from '#kit/core/react/render-element.ts'
import { CollapsiblePanel, CollapsibleRoot, CollapsibleTrigger } from '#kit/overlays/collapsible/collapsible-parts.ts'

/** The id of the title, which names the section. */
const TitleIdContext = createContext<string | undefined>(undefined)

/** A section with a title, what it is for, and a body that folds away. */
export function SectionCard({ className, ...rest }: ComponentProps<typeof CollapsibleRoot>) {
  const titleId = useId()
  const isNamed = rest['aria-label'] !== undefined || rest['aria-labelledby'] !== undefined
  return (
    <TitleIdContext value={titleId}>
      <CollapsibleRoot
        render={<section />}
        aria-labelledby={isNamed ? undefined : titleId}
        {...rest}
        className={mergeClassName(card, className)}
      />
    </TitleIdContext>
  )
}

export const SectionCardHeader = styled('div', () => stylex.props(styles.header))

export const SectionCardIcon = ({ children }: { readonly children: ReactNode }) => (
  <MwItemMedia variant="icon" size="tall" aria-hidden="true" {...stylex.props(styles.icon)}>
    {children}
  </MwItemMedia>
)

type TitleProps = Omit<ComponentProps<'h2'>, 'children'> & {
  readonly count?: ReactNode
  readonly render?: ReactElement
  readonly children: ReactNode
}

/** Folds the section. */
export function SectionCardTitle({ count, render, className, children, ...rest }: TitleProps) {
  const content = (
    <CollapsibleTrigger className={trigger}>
      <span id={use(TitleIdContext)}>{children}</span>
      {count !== undefined && (
        <SmallBadge>{typeof count === 'number' ? <RollingNumber value={count} /> : count}</SmallBadge>
      )}
      <MwIcon name="chevronDown" size="small" {...stylex.props(styles.chevron)} />
    </CollapsibleTrigger>
  )
  return renderElement('h2', { ...rest, className: joinClassNames(title, className), children: content }, render, {})
}

export const SectionCardLine = (props: ComponentProps<'p'>) => (
  <MwItemDescription wrap data-section-card-line="" {...props} className={joinClassNames(line, props.className)} />
)

export const SectionCardBody = ({ className, children, ...rest }: ComponentProps<typeof CollapsiblePanel>) => (
  <CollapsiblePanel {...rest} className={className}>
    <div {...stylex.props(styles.body)}>{children as ReactNode}</div>
  </CollapsiblePanel>
)

/** A framed part of the body. */
export const SectionCardPanel = styled('div', () => stylex.props(hairlines.around, styles.panel), {
  'data-slot': 'section-card-panel',
})

const styles = stylex.create({
  card: {
    borderRadius: cornerTokens.cornerPanel,
    minWidth: 0,
    padding: spaceTokens.size4,
  },
  header: {
    alignItems: 'center',
    columnGap: spaceTokens.size3,
    display: 'grid',
    gridTemplateColumns: '[icon] auto [text] minmax(0, 1fr)',
  },
  icon: { gridColumn: 'icon', gridRow: '1 / span 2' },
  title: { gridColumn: 'text', margin: 0 },
  trigger: {
    alignItems: 'center',
    backgroundColor: 'transparent',
    borderRadius: cornerTokens.cornerSmall,
    borderStyle: 'none',
    color: 'inherit',
    cursor: 'pointer',
    display: 'flex',
    font: 'inherit',
    gap: spaceTokens.size2,
    maxWidth: '100%',
    padding: 0,
    textAlign: 'start',
  },
  chevron: {
    color: colorTokens.textMuted,
    rotate: { default: '-90deg', ':is([data-open] > *)': '0deg' },
    transitionDuration: motionTokens.durationFast,
    transitionProperty: 'rotate',
    transitionTimingFunction: motionTokens.easingStandard,
  },
  line: { gridColumn: 'text' },
  body: { display: 'grid', gap: spaceTokens.size4, minWidth: 0, paddingBlockStart: spaceTokens.size4 },
  panel: {
    borderRadius: cornerTokens.cornerMedium,
    display: 'grid',
    gap: spaceTokens.size3,
    minWidth: 0,
    padding: spaceTokens.size3,
  },
})

const { className: card } = stylex.props(hairlines.around, styles.card)
const { className: title } = stylex.props(typography.itemTitle, styles.title)
const { className: trigger } = stylex.props(focusStyles.ring, styles.trigger)
const { className: line } = stylex.props(styles.line)
