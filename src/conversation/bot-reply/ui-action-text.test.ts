import { expect, test } from 'vitest'
import { uiActionText } from './ui-action-text.ts'

const components = [
  { id: 'c', component: 'Choice', options: [{ id: 'b', title: 'Blue' }] },
  { id: 's', component: 'Button', label: 'Send' },
]
const messages = [{ version: '1.0', createSurface: { surfaceId: '1', components } }, 'nonsense']

test.each([
  ['c', { option: 'b', note: 'x', n: 2, empty: '' }, 'Picked Blue (note: x, n: 2)'],
  ['s', {}, 'Send'],
  ['gone', { list: [1] }, 'pick colour (list: [1])'],
])('an action of %s with %j says “%s”', (sourceComponentId, context, text) => {
  const action = { name: 'pick_colour', surfaceId: '1', sourceComponentId, timestamp: '', context }
  expect(uiActionText({ version: '1.0', action }, messages)).toBe(text)
})
