import type { CommandSpec, StatesSpec } from '#core/contract.ts'
import { offeredAs } from '../offered.ts'
import { ByMirror, changing, example, notFound } from './command-parts.ts'
import { mirrorStates } from './data.ts'

export const states = {
  record: 'Mirror',
  field: 'state',
  list: mirrorStates,
  initial: 'on',
  moves: {
    pause: { from: ['on'], to: 'paused' },
    resume: { from: ['paused'], to: 'on' },
    unlink: { from: ['on', 'paused'], to: 'closed' },
  },
} as const satisfies StatesSpec

const move = <Name extends keyof typeof states.moves>(name: Name, did: string, doing: string) =>
  ({
    ...offeredAs(did, doing),
    ...changing,
    input: ByMirror,
    errors: notFound,
    move: name,
    emits: ['moved'],
    example,
  }) as const

export const moveCommands = {
  pause: {
    ...move('pause', 'Paused a mirror', 'Pausing a mirror'),
    description: 'Stop all copying.',
    consequence: null,
  },
  resume: {
    ...move('resume', 'Resumed a mirror', 'Resuming a mirror'),
    description: 'Let a paused mirror copy again.',
    consequence: null,
  },
  unlink: {
    ...move('unlink', 'Unlinked a mirror', 'Unlinking a mirror'),
    description: 'End the pairing. Nothing is removed from either side.',
    consequence: 'Unlinks this repository',
  },
} as const satisfies Record<string, CommandSpec>
