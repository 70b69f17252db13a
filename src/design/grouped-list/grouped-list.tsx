import * as stylex from '@stylexjs/stylex'
import {
  type ComponentProps,
  type CSSProperties,
  type ReactElement,
  type ReactNode,
  useCallback,
  useContext,
} from 'react'
import { type AnyProps, mergeProps } from '#kit/core/react/merge-props.ts'
import { renderElement } from '#kit/core/react/render-element.ts'
import { MwItemNestedContext } from '../items/item-context.ts'
import { MwItemGroupLabel } from '../items/item-list.tsx'
import { joinClassNames } from '../styles/class-names.ts'
import { focusStyles } from '../styles/focus-styles.ts'
import { styled } from '../styles/styled.tsx'
import { typography } from '../type/typography.ts'
import { alignments, cells, rows, spans } from './grouped-list-styles.ts'
import { PanelContext } from './grouped-list-toggle.tsx'
import { watchNarrow } from './watch-narrow.ts'

type ListProps = ComponentProps<'div'> & {
  /** How many values stand beside the first column. */
  readonly columns: number
  /** Up to this width the list is narrow. */
  readonly narrowWidth?: string
  /** The value column, counted from 1, that takes the spare width in place of the first column. */
  readonly growColumn?: number
}

/** Rows whose values line up in columns. */
export function GroupedList(props: ListProps) {
  const { columns, narrowWidth = '40rem', growColumn, className, style, ...rest } = props
  const watch = useCallback((list: HTMLElement) => watchNarrow(list, narrowWidth), [narrowWidth])
  const template = [
    growColumn === undefined ? 'minmax(0, 1fr)' : 'auto',
    ...Array.from({ length: columns }, (_, index) => (index + 1 === growColumn ? 'minmax(auto, 1fr)' : 'auto')),
    // For what opens a group.
    'auto',
  ]
  return (
    <div
      {...mergeProps({ role: 'group', ref: watch }, rest)}
      className={joinClassNames(list, className)}
      style={{ gridTemplateColumns: template.join(' '), ...style }}
    />
  )
}

export const MwGroupedListGroup = styled('div', () => stylex.props(spans.all, spans.group), {
  role: 'group',
  'data-slot': 'grouped-list-group',
})

export const MwGroupedListGroupLabel = ({ className, ...rest }: ComponentProps<typeof MwItemGroupLabel>) => (
  <MwItemGroupLabel {...rest} flush className={joinClassNames(label, className)} />
)

type RowProps = ComponentProps<'div'> & {
  readonly render?: ReactElement | ((props: AnyProps) => ReactNode)
  /** The whole row can be pressed. */
  readonly interactive?: boolean
}

/** An item, then a cell for each column. */
export function MwGroupedListRow({ render, interactive = false, className, ...rest }: RowProps) {
  const isInPanel = useContext(PanelContext)
  const { className: own } = stylex.props(
    spans.all,
    rows.row,
    isInPanel ? rows.nested : rows.divided,
    interactive && [focusStyles.ring, rows.interactive],
  )
  const row = renderElement('div', { ...rest, className: joinClassNames(own, className) }, render, {})
  return <MwItemNestedContext value>{row}</MwItemNestedContext>
}

type CellProps = ComponentProps<'div'> & {
  readonly align?: keyof typeof alignments
  /** In a narrow list the cell gives its room up. */
  readonly hideWhenNarrow?: boolean
  readonly width?: string
}

export function MwGroupedListCell(props: CellProps) {
  const { align = 'end', hideWhenNarrow = false, width, className, style, ...rest } = props
  const { className: own } = stylex.props(
    typography.metadata,
    cells.cell,
    alignments[align],
    hideWhenNarrow && cells.hiding,
  )
  const sizes = width === undefined ? {} : widthsOf(width, hideWhenNarrow)
  return <div {...rest} className={joinClassNames(own, className)} style={{ ...sizes, ...style }} />
}

const widthsOf = (width: string, hideWhenNarrow: boolean) =>
  ({
    '--mw-grouped-list-cell-width': width,
    '--mw-grouped-list-cell-narrow-width': hideWhenNarrow ? '0px' : width,
  }) as CSSProperties

const { className: list } = stylex.props(spans.list)
const { className: label } = stylex.props(spans.line)
