import { expect, test } from 'vitest'
import { cutText, shortText } from './cut-text.ts'

test.each([
  ['harbour', 7, 'harbour', 'harbour'],
  ['harbour wall', 9, 'harbour w', 'harbour…'],
  ['tide 🌊 high', 6, 'tide ', 'tide…'],
  ['us 👩‍👩‍👧', 7, 'us ', 'us…'],
  ['🌊', 1, '', '…'],
])('%s in %i characters', (text, length, cut, short) => {
  expect([cutText(text, length), shortText(text, length)]).toEqual([cut, short])
})
