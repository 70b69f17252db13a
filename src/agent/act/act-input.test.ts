import { expect, test } from 'vitest'
import { validateActInput } from './act-input.ts'

const STEP = '{ "ref": "…", "action": "…", "args": […] }'
const save = { ref: 'Save', action: 'press' }

test.each([
  [undefined, 0, `act takes { "steps": [${STEP}] }, not nothing.`],
  [{ steps: [] }, 0, `act takes { "steps": [${STEP}] }, not {"steps":[]}.`],
  [[save], 0, `act takes { "steps": [${STEP}] }, not a list on its own.`],
  [save, 0, `act takes { "steps": [${STEP}] }, not a step on its own.`],
  [{ steps: [save], reason: 'x' }, 0, 'act takes "steps" and nothing else, not "reason".'],
  [{ steps: [save, 'Save'] }, 1, `steps[1] is "Save", not ${STEP}.`],
  [
    { steps: [{ ref: 'Name', action: 'setValue', value: 'x' }] },
    0,
    `steps[0] has "value", which a step doesn't take: a step is ${STEP}. A value goes in "args", like "args": ["x"].`,
  ],
  [
    { steps: [{ ref: ' ', action: 'press' }] },
    0,
    `steps[0] needs a ref: a component's ref from snapshot, or its label.`,
  ],
  [{ steps: [{ ref: 'Save' }] }, 0, 'steps[0], on "Save", needs an action, like "press".'],
  [
    { steps: [{ ref: 'Name', action: 'setValue', args: 'x'.repeat(70) }] },
    0,
    `steps[0] takes "args" as a list, like "args": ["${'x'.repeat(58)}…, not "${'x'.repeat(59)}….`,
  ],
  [{ steps: [{ ref: 'Name', action: 'setValue' }] }, 0, 'setValue on "Name" needs its value, as "args": [value].'],
  [
    { steps: [{ ref: 'Name', action: 'expect', args: [] }] },
    0,
    'expect on "Name" needs what to check, as "args": [value].',
  ],
])('%j is no input for act', (input, step, message) => {
  expect(validateActInput(input)).toEqual({ step, message: `${message} No step ran.` })
})

test('a step may leave its arguments out', () => {
  expect(validateActInput({ steps: [save, { ref: 'Name', action: 'setValue', args: [null] }] })).toBeUndefined()
})
