import * as stylex from '@stylexjs/stylex'
import { type ComponentProps, createContext, type ReactNode, useContext } from 'react'
import { BoardColumn, BoardInstructions, BoardList, BoardRoot } from '#kit/collections/board/board-parts.ts'
import { joinClassNames, mergeClassName } from '../styles/class-names.ts'
import { styled } from '../styles/styled.tsx'
import { typography } from '../type/typography.ts'
import { boardStyles, columns } from './board-styles.ts'

type BoardProps = ComponentProps<typeof BoardRoot> & {
  /** What screen readers hear about moving cards. */
  readonly instructions?: string
  /** And before that, where cards have grips. */
  readonly gripInstructions?: string
}

/** Columns of cards that people can move. */
export function Board({
  instructions = 'Press Space to pick up. Arrow keys move it. Space drops it. Escape puts it back.',
  gripInstructions = 'Drag the grip to move it. With a keyboard:',
  className,
  children,
  ...rest
}: BoardProps) {
  const help = (
    <BoardInstructions>{({ grip }) => (grip ? `${gripInstructions} ${instructions}` : instructions)}</BoardInstructions>
  )
  return (
    <BoardRoot {...rest} className={mergeClassName(root, className)}>
      {typeof children === 'function' ? (
        state => (
          <>
            {children(state)}
            {help}
          </>
        )
      ) : (
        <>
          {children}
          {help}
        </>
      )}
    </BoardRoot>
  )
}

type Label = Pick<ComponentProps<'div'>, 'aria-label' | 'aria-labelledby'>
const LabelContext = createContext<Label>({})

type ColumnProps = Omit<ComponentProps<'section'>, keyof Label> &
  Label & {
    /** Without one it only looks like a column: no card can be moved there. */
    readonly value?: string
    /** Only as wide as its content. */
    readonly narrow?: boolean
  }

/** A column, which names its list. */
export function MwBoardColumn({ value, narrow = false, className, ...others }: ColumnProps) {
  const { 'aria-label': label, 'aria-labelledby': labelledBy, ...rest } = others
  const isPlain = value === undefined
  const { className: own } = stylex.props(
    columns.column,
    isPlain ? columns.plain : columns.target,
    narrow && columns.narrow,
  )
  const look = joinClassNames(own, className)
  return (
    <LabelContext value={{ 'aria-label': label, 'aria-labelledby': labelledBy }}>
      {isPlain ? <section {...rest} className={look} /> : <BoardColumn {...rest} value={value} className={look} />}
    </LabelContext>
  )
}

type HeaderProps = ComponentProps<'header'> & {
  /** How many cards there are. */
  readonly count?: number
}

export const MwBoardColumnHeader = ({ count, className, children, ...rest }: HeaderProps) => (
  <header {...rest} className={joinClassNames(header, className)}>
    {children}
    {count !== undefined && <span className={counter}>{count}</span>}
  </header>
)

type ListProps = Omit<ComponentProps<'div'>, 'children'> & {
  /** With a function, the cards of the board's column: it gets their keys. */
  readonly children?: ReactNode | ((state: { readonly items: readonly string[] }) => ReactNode)
}

export function MwBoardList({ className, children, ...rest }: ListProps) {
  const columnLabel = useContext(LabelContext)
  const label = rest['aria-label'] || rest['aria-labelledby'] ? {} : columnLabel
  const props = { ...label, ...rest, className: joinClassNames(list, className) }
  if (typeof children === 'function') return <BoardList {...props}>{children}</BoardList>
  return (
    <div role="list" {...props}>
      {children}
    </div>
  )
}

/** Says that a column is empty. */
export const MwBoardEmpty = styled('p', () => stylex.props(typography.metadata, boardStyles.empty))

const { className: root } = stylex.props(boardStyles.board)
const { className: header } = stylex.props(typography.compactLabel, boardStyles.header)
const { className: counter } = stylex.props(typography.navigation, boardStyles.count)
const { className: list } = stylex.props(boardStyles.list)
