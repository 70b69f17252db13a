import { expect, test } from 'vitest'
import { firstContentStep } from './first-content-step.ts'

const met = { isEmpty: true, caughtUp: true, seeded: false, stored: '# Plan', mayWrite: true }

test.each([
  ['an empty one gets the stored text', {}, 'seed'],
  ['one that the service holds is left alone', { seeded: true }, 'keep'],
  ['so is one that somebody else has just filled, or that was kept here', { isEmpty: false, caughtUp: false }, 'keep'],
  ['offline nothing is filled', { caughtUp: false }, 'wait'],
  ['readers wait for a writer', { mayWrite: false }, 'wait'],
  ['the stored text is read first', { stored: undefined }, 'wait'],
  ['one without a text gets its first line', { stored: '' }, 'seed'],
] as const)('%s', (_, change, step) => expect(firstContentStep({ ...met, ...change })).toBe(step))
