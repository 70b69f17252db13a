import * as stylex from '@stylexjs/stylex'
import type { ComponentProps, ReactElement } from 'react'
import { BoardCard, BoardCardAction, BoardCardHandle } from '#kit/collections/board/board-parts.ts'
import type { AnyProps } from '#kit/core/react/merge-props.ts'
import { renderElement } from '#kit/core/react/render-element.ts'
import { MwIcon } from '../icons/icon.tsx'
import { joinClassNames } from '../styles/class-names.ts'
import { focusStyles } from '../styles/focus-styles.ts'
import { styled } from '../styles/styled.tsx'
import { typography } from '../type/typography.ts'
import { cards } from './board-card-styles.ts'

type CardProps = ComponentProps<'div'> & {
  /** Without one the card can't be moved. */
  readonly value?: string
  /** The one whose details are open. */
  readonly selected?: boolean
  /** The card can be pressed: `render` gives the button or link that it holds then. */
  readonly interactive?: boolean
  /** The element in the place of the usual one. */
  readonly render?: ReactElement
}

export function MwBoardCard(props: CardProps) {
  const { value, selected = false, interactive = false, render, style, className, ...rest } = props
  const isMovable = value !== undefined
  const { className: own } = stylex.props(
    typography.body,
    cards.card,
    interactive ? [cards.interactive, focusStyles.within] : focusStyles.ring,
    isMovable && cards.movable,
    selected && cards.selected,
  )
  const frame = { style, className: joinClassNames(own, className) }
  const current = selected ? 'true' : undefined

  if (!interactive) {
    const card = { 'aria-current': current, ...rest, ...frame } as const
    if (isMovable) return <BoardCard {...card} value={value} render={render} />
    return renderElement('div', { role: 'listitem', ...card }, render, {})
  }
  const action: AnyProps = { 'aria-current': current, ...rest, className: actionClassName }
  if (!isMovable)
    return (
      <div role="listitem" {...frame}>
        {renderElement('div', action, render, {})}
      </div>
    )
  return (
    <BoardCard {...frame} value={value} interactive>
      <BoardCardAction {...action} render={render} />
      <BoardCardHandle className={handle}>
        <MwIcon name="grip" weight="bold" />
      </BoardCardHandle>
    </BoardCard>
  )
}

export const MwBoardCardRow = styled('div', () => stylex.props(cards.row))

export const MwBoardCardTitle = styled('p', () => stylex.props(typography.itemTitle, cards.title), { dir: 'auto' })

export const MwBoardCardFooter = styled('div', () => stylex.props(typography.metadata, cards.footer))

const { className: actionClassName } = stylex.props(cards.action)
const { className: handle } = stylex.props(cards.handle)
