import { useState } from 'react'
import { beforeEach, expect, test } from 'vitest'
import { cdp, page, userEvent } from 'vitest/browser'
import { render } from '#src/lib/testing/render.tsx'
import { watchUndo } from './field-undo.ts'
import { TextareaRoot } from './text-roots.tsx'

beforeEach(() => watchUndo(document))

const press = (keys: string) => userEvent.keyboard(keys)
const undo = '{Control>}z{/Control}'
const redo = '{Control>}{Shift>}z{/Shift}{/Control}'
/** As the browser's protocol counts it. */
const CONTROL = 2

function Message() {
  const [text, setText] = useState('')
  return (
    <>
      <TextareaRoot aria-label="Message" value={text} onValueChange={setText} />
      <button onClick={() => setText(`${text}🎉`)}>Add an emoji</button>
      <button onClick={() => setText('')}>Send</button>
      <input aria-label="Search" />
    </>
  )
}
const message = page.getByLabelText('Message')
const click = (name: string) => page.getByRole('button', { name }).click()

test('each field takes back only what was typed in it', async () => {
  render(<Message />)
  await message.click()
  await press('two words')
  await page.getByLabelText('Search').click()
  await press(`pho${undo}${undo}${undo}`)
  await expect.element(page.getByLabelText('Search')).toHaveValue('')
  ;(page.getByRole('button', { name: 'Send' }).element() as HTMLElement).focus()
  await press(undo)
  await expect.element(message).toHaveValue('two words')
  await message.click()
  await press(undo)
  await expect.element(message).toHaveValue('two ')
  await press(`${undo}${redo}${redo}`)
  await expect.element(message).toHaveValue('two words')
})

test('the keys are found in other alphabets, too', async () => {
  render(<Message />)
  await message.click()
  await press('two words')
  for (const [key, code, text] of [
    ['я', 'KeyZ', 'two '],
    ['н', 'KeyY', 'two words'],
  ] as const) {
    await cdp().send('Input.dispatchKeyEvent', { type: 'rawKeyDown', key, code, modifiers: CONTROL })
    await expect.element(message).toHaveValue(text)
  }
})

test('what the page writes is a step of its own', async () => {
  render(<Message />)
  await message.click()
  await press('done')
  await click('Add an emoji')
  await message.click()
  await press(undo)
  await expect.element(message).toHaveValue('done')
  await press(redo)
  await expect.element(message).toHaveValue('done🎉')
  await click('Send')
  await message.click()
  await press(`and{Control>}z{/Control}`)
  await expect.element(message).toHaveValue('')
  await press(redo)
  await expect.element(message).toHaveValue('and')
})
