import { bindParts } from '#kit/core/react/bind-parts.ts'
import { board } from './board.ts'

const parts = bindParts(board, {
  root: 'div',
  column: 'section',
  list: 'div',
  card: 'div',
  'card-action': 'div',
  'card-handle': 'span',
  instructions: 'span',
})

export const BoardRoot = parts.Root
export const BoardColumn = parts.Column
export const BoardList = parts.List
export const BoardCard = parts.Card
export const BoardCardAction = parts.CardAction
export const BoardCardHandle = parts.CardHandle
export const BoardInstructions = parts.Instructions
