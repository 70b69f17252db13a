import * as stylex from '@stylexjs/stylex'
import { type ComponentProps, createContext, type ReactNode, useContext } from 'react'
import { CollapsiblePanel, CollapsibleRoot, CollapsibleTrigger } from '#kit/overlays/collapsible/collapsible-parts.ts'
import { MwIcon } from '../icons/icon.tsx'
import { MwItemNestedContext } from '../items/item-context.ts'
import { joinClassNames, mergeClassName } from '../styles/class-names.ts'
import { focusStyles } from '../styles/focus-styles.ts'
import { styled } from '../styles/styled.tsx'
import { rows, spans, toggles } from './grouped-list-styles.ts'

/** Whether a row stands in a panel, below the toggle that opens it. */
export const PanelContext = createContext(false)
/** Whether a toggle stands in a row with other cells. */
const ToggleRowContext = createContext(false)

/** Rows that can be folded away: it holds a toggle and a panel. */
export const MwGroupedListNested = styled(CollapsibleRoot, () => stylex.props(spans.all, spans.nested))

/** A toggle in the first column, with cells of its own beside it. */
export const MwGroupedListToggleRow = ({ className, ...rest }: ComponentProps<'div'>) => (
  <ToggleRowContext value>
    <div {...rest} className={joinClassNames(toggleRow, className)} />
  </ToggleRowContext>
)

export function MwGroupedListToggle({ className, children, ...rest }: ComponentProps<typeof CollapsibleTrigger>) {
  const isCompact = useContext(ToggleRowContext)
  const { className: own } = stylex.props(
    focusStyles.ring,
    isCompact ? toggles.compact : [spans.all, rows.row],
    rows.interactive,
  )
  const contentOf = (content: ReactNode) => (
    <>
      <MwItemNestedContext value>
        {isCompact ? <span {...stylex.props(toggles.content)}>{content}</span> : content}
      </MwItemNestedContext>
      <span aria-hidden="true" {...stylex.props(toggles.mark)}>
        <MwIcon name="chevron" size="small" className={chevron} />
      </span>
    </>
  )
  return (
    <CollapsibleTrigger {...rest} className={mergeClassName(own, className)}>
      {typeof children === 'function' ? state => contentOf(children(state)) : contentOf(children)}
    </CollapsibleTrigger>
  )
}

export const MwGroupedListPanel = ({ className, ...rest }: ComponentProps<typeof CollapsiblePanel>) => (
  <PanelContext value>
    <CollapsiblePanel {...rest} className={mergeClassName(panel, className)} />
  </PanelContext>
)

const { className: toggleRow } = stylex.props(spans.all, toggles.toggleRow)
const { className: chevron } = stylex.props(toggles.chevron)
const { className: panel } = stylex.props(spans.all, spans.panel)
