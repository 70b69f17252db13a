import * as stylex from '@stylexjs/stylex'
import { type ComponentProps, createContext, useContext } from 'react'
import { ButtonRoot } from '#kit/controls/button/button-root.tsx'
import { MwIcon } from '../icons/icon.tsx'
import { joinClassNames } from '../styles/class-names.ts'
import { focusStyles } from '../styles/focus-styles.ts'
import { typography } from '../type/typography.ts'
import { alignments, cells, frames, sorting } from './table-styles.ts'

const TruncateContext = createContext(false)

type TableProps = ComponentProps<'table'> & {
  /** Without backgrounds, and as wide as its text. */
  readonly flush?: boolean
  readonly striped?: boolean
  /** Each column has room for some text. */
  readonly wide?: boolean
  /** Long text is cut off. */
  readonly truncate?: boolean
  /** The column that stays while the others scroll. */
  readonly sticky?: 'start' | 'end'
}

const flag = (isSet: boolean) => (isSet ? '' : undefined)

export function Table(props: TableProps) {
  const { flush = false, striped = true, wide = false, truncate = false, sticky, className, ...rest } = props
  return (
    <TruncateContext value={truncate}>
      <div className={scroller}>
        <table
          data-flush={flag(flush)}
          data-striped={flag(striped)}
          data-wide={flag(wide)}
          data-truncate={flag(truncate)}
          data-sticky={sticky}
          {...rest}
          className={joinClassNames(table, className)}
        />
      </div>
    </TruncateContext>
  )
}

export const MwTableCaption = ({ className, ...rest }: ComponentProps<'caption'>) => (
  <caption {...rest} className={joinClassNames(caption, className)} />
)

export const MwTableHeader = (props: ComponentProps<'thead'>) => <thead {...props} />
export const MwTableBody = (props: ComponentProps<'tbody'>) => <tbody {...props} />
export const MwTableRow = (props: ComponentProps<'tr'>) => <tr {...props} />

/** The heads of the columns. */
export const TableHeadings = (props: ComponentProps<'tr'>) => (
  <MwTableHeader>
    <MwTableRow {...props} />
  </MwTableHeader>
)

type CellLook = {
  /** Numbers stand at the end, digit below digit. */
  readonly numeric?: boolean
  readonly align?: keyof typeof alignments
}

/** The head of a column, or of a row with the scope "row". */
export function MwTableHead(props: Omit<ComponentProps<'th'>, 'align'> & CellLook) {
  const { numeric = false, align = 'start', scope = 'col', className, ...rest } = props
  const { className: own } = stylex.props(
    cells.cell,
    scope !== 'row' && [typography.caption, cells.columnHead],
    numeric && cells.numeric,
    alignments[align],
  )
  const isAtEnd = numeric || align === 'end'
  return <th scope={scope} data-end={isAtEnd ? '' : undefined} {...rest} className={joinClassNames(own, className)} />
}

export function MwTableCell(props: Omit<ComponentProps<'td'>, 'align'> & CellLook & { readonly muted?: boolean }) {
  const { numeric = false, align = 'start', muted = false, className, children, ...rest } = props
  const isTruncated = useContext(TruncateContext) && (typeof children === 'string' || typeof children === 'number')
  const { className: own } = stylex.props(cells.cell, muted && cells.muted, numeric && cells.numeric, alignments[align])
  return (
    <td {...rest} className={joinClassNames(own, className)}>
      {isTruncated ? <span className={truncated}>{children}</span> : children}
    </td>
  )
}

/** Sorts by its column, whose head says with `aria-sort` how that is sorted now. */
export const MwTableSortButton = ({ className, children, ...rest }: ComponentProps<'button'>) => (
  <ButtonRoot {...rest} className={joinClassNames(sortButton, className)}>
    {children}
    <MwIcon name="chevron" size="small" className={sortMark} />
  </ButtonRoot>
)

const { className: scroller } = stylex.props(frames.scroller)
const { className: table } = stylex.props(typography.body, frames.table)
const { className: caption } = stylex.props(typography.metadata, frames.caption)
const { className: truncated } = stylex.props(cells.truncated)
const { className: sortButton } = stylex.props(focusStyles.ring, sorting.button)
const { className: sortMark } = stylex.props(sorting.mark)
