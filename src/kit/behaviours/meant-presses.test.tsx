import { afterEach, beforeEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from '#src/lib/testing/render.tsx'
import { keepPressesMeant } from './meant-presses.ts'

let stop = () => {}
beforeEach(() => void (stop = keepPressesMeant()))
afterEach(() => stop())

test.each([
  ['a sentence presses nothing', 'delete', 'Yes, do so.{Enter}', []],
  ['nor where Enter is answered by the page itself', 'open', 'ok{Enter}', []],
  ['nor does one that is led out of its field', 'choose', '{Tab}I think: so do I{Enter}', []],
  ['but Enter does that is pressed again', 'delete', 'ok{Enter}{Enter}', ['delete']],
  ['a blank alone presses', 'delete', ' ', ['delete']],
  ['and so does Enter after a letter that was taken', 'choose', 'yx{Enter}', ['choose']],
  ['or after a key that leads on', 'delete', 'yes{Tab}{Enter}', ['choose']],
  [
    'a field gets its blanks, and Enter after it presses',
    'choose',
    'so{Tab}so am I{Shift>}{Tab}{/Shift}{Enter}',
    ['choose'],
  ],
])('%s', async (_, name, keys, expected) => {
  const pressed: string[] = []
  const focus = (button: string) => page.getByRole('button', { name: button }).element().focus()
  render(
    <>
      <div role="button" tabIndex={0} onKeyDown={({ key }) => key === 'Enter' && pressed.push('open')}>
        open
      </div>
      <button onClick={() => pressed.push('delete')}>delete</button>
      <button onKeyDown={event => event.key === 'x' && event.preventDefault()} onClick={() => pressed.push('choose')}>
        choose
      </button>
      <input onChange={({ target }) => target.value.endsWith(':') && focus('delete')} />
    </>,
  )
  focus(name)
  await userEvent.keyboard(keys)
  expect(pressed).toEqual(expected)
  if (keys.includes('am I')) await expect.element(page.getByRole('textbox')).toHaveValue('so am I')
})

test('a press by hand ends it', async () => {
  let presses = 0
  render(<button onClick={() => presses++}>more</button>)
  page.getByRole('button').element().focus()
  await userEvent.keyboard('so')
  await userEvent.click(page.getByRole('button'))
  await userEvent.keyboard(' ')
  expect(presses).toBe(2)
})
