import { expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { trackModality } from './list-modality.ts'
import { mouse } from './testing/pointer.ts'

test('a list knows whether it is used with keys or a pointer', async () => {
  const field = document.body.appendChild(document.createElement('input'))
  const list = document.body.appendChild(document.createElement('div'))
  list.style.cssText = 'position: fixed; inset: 100px 0 0 0'
  const stop = trackModality(list, 'pointer', () => [field])
  const shown = () => list.getAttribute('data-modality')
  field.focus()
  await userEvent.keyboard('{Shift}{Control>}c{/Control}')
  expect(shown()).toBe('pointer')
  await userEvent.keyboard('{ArrowDown}')
  expect(shown()).toBe('keyboard')
  await mouse.move([50, 200])
  await mouse.move([51, 201])
  expect(shown()).toBe('keyboard')
  await mouse.move([54, 201])
  expect(shown()).toBe('pointer')
  stop()
  expect(shown()).toBe(null)
  field.remove()
  list.remove()
})
