import type { CommandSpec, StatesSpec } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { offeredAs } from '../offered.ts'
import { example, notFound, onCard } from './command-parts.ts'
import { Card, cardStates } from './data.ts'

/** A card that is in the asked column already passes quietly. */
const to = (state: (typeof cardStates)[number]) => ({
  from: cardStates.filter(other => other !== state),
  to: state,
  quietRepeat: true,
})

export const states = {
  record: 'Card',
  field: 'state',
  list: cardStates,
  initial: 'open',
  moves: { begin: to('inProgress'), block: to('blocked'), finish: to('done'), reopen: to('open') },
} as const satisfies StatesSpec

const move = <Name extends keyof typeof states.moves>(name: Name, where: string) =>
  ({
    ...offeredAs(`Moved a card ${where}`, `Moving a card ${where}`),
    effect: 'write',
    consequence: null,
    input: onCard({ order: z.number().optional().describe('Its place in the new column') }),
    output: Card,
    errors: notFound,
    capability: 'card.write',
    move: name,
    emits: ['moved', 'recorded'],
    example,
  }) as const

export const moveCommands = {
  begin: { ...move('begin', 'to In progress'), description: 'Move a card to In progress.' },
  block: { ...move('block', 'to Blocked'), description: 'Move a card that waits on something to Blocked.' },
  finish: { ...move('finish', 'to Done'), description: 'Move a card to Done.' },
  reopen: { ...move('reopen', 'back to Open'), description: 'Move a card back to Open.' },
} as const satisfies Record<string, CommandSpec>
