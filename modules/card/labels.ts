import { cardPriorities, cardStates, type Card } from './data.ts'

export const cardStateLabels = {
  open: 'Open',
  inProgress: 'In progress',
  blocked: 'Blocked',
  done: 'Done',
} as const satisfies Record<Card['state'], string>

/** The design system's words for them. */
export const cardStateStatus = {
  open: 'queued',
  inProgress: 'in-progress',
  blocked: 'blocked',
  done: 'done',
} as const satisfies Record<Card['state'], string>

/** The command that moves a card there. */
export const cardMoveCommands = {
  open: 'reopen',
  inProgress: 'begin',
  blocked: 'block',
  done: 'finish',
} as const satisfies Record<Card['state'], string>

export const cardPriorityLabels = {
  none: 'No priority',
  low: 'Low',
  medium: 'Medium',
  high: 'High',
  urgent: 'Urgent',
} as const satisfies Record<Card['priority'], string>

export const isCardState = (text: string): text is Card['state'] => cardStates.some(state => state === text)
export const isCardPriority = (text: string): text is Card['priority'] =>
  cardPriorities.some(priority => priority === text)
