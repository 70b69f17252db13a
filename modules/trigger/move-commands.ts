import type { CommandSpec, StatesSpec } from '#core/contract.ts'
import { trimmedText } from '../fields.ts'
import { offeredAs } from '../offered.ts'
import { ById, changing, example, notFound } from './command-parts.ts'
import { triggerStates } from './data.ts'

export const states = {
  record: 'Trigger',
  field: 'state',
  list: triggerStates,
  initial: 'on',
  moves: {
    turnOn: { from: ['proposed', 'paused'], to: 'on' },
    pause: { from: ['on'], to: 'paused' },
    stop: { from: ['on', 'paused'], to: 'stopped' },
    end: { from: ['on', 'paused'], to: 'ended' },
  },
} as const satisfies StatesSpec

const moving = { ...changing, input: ById, errors: notFound, emits: ['moved'], example } as const
const Reasoned = ById.extend({ reason: trimmedText(300).optional() })

export const moveCommands = {
  turnOn: {
    ...offeredAs('Turned a trigger on', 'Turning a trigger on'),
    ...moving,
    move: 'turnOn',
    description:
      'Turn a proposed or paused trigger on. Who turns on a proposed one, or one whose maker left, becomes its maker.',
    consequence: null,
  },
  pause: {
    ...offeredAs('Paused a trigger', 'Pausing a trigger'),
    ...moving,
    move: 'pause',
    description: 'Pause a trigger. It doesn’t fire until it is turned on again.',
    consequence: null,
  },
  stop: {
    ...offeredAs('Stopped a trigger', 'Stopping a trigger'),
    ...moving,
    move: 'stop',
    description: 'Stop a trigger for good, for a reason that stays on it.',
    consequence: 'Ends this task for good',
    input: Reasoned,
  },
  end: {
    ...offeredAs('Ended a trigger', 'Ending a trigger'),
    ...moving,
    move: 'end',
    description: 'End a trigger that has done its work.',
    consequence: null,
    input: Reasoned,
  },
} as const satisfies Record<string, CommandSpec>
