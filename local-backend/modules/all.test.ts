import { expect, test } from 'vitest'
import { modules } from './all.ts'

/** Only the sessions of bots call these, and none runs here. */
const UNASKED = ['scratchpad', 'web']

test('every module that a screen may call is answered', () => {
  const declared = Object.keys(import.meta.glob('../../modules/*/contract.ts')).map(path => path.split('/').at(-2))
  const answered = modules.map(({ contract }) => contract.name.replace(/[A-Z]/g, letter => `-${letter.toLowerCase()}`))
  expect(new Set([...answered, ...UNASKED])).toEqual(new Set(declared))
})
