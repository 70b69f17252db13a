import { afterEach, beforeEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { MenuContent } from '#kit/menus/menu/menu-content.tsx'
import { MenuItem, MenuTrigger } from '#kit/menus/menu/menu-parts.tsx'
import { MenuRoot } from '#kit/menus/menu/menu-root.tsx'
import { SelectContent, SelectItem, SelectRoot, SelectTrigger } from '#kit/menus/select/select-parts.tsx'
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

test('Enter chooses at once what a letter leads to in a menu or a select', async () => {
  const chosen: unknown[] = []
  render(
    <>
      <MenuRoot>
        <MenuTrigger>File</MenuTrigger>
        <MenuContent>
          <MenuItem>New</MenuItem>
          <MenuItem onSelect={() => chosen.push('Save')}>Save</MenuItem>
        </MenuContent>
      </MenuRoot>
      <SelectRoot onValueChange={value => void chosen.push(value)}>
        <SelectTrigger aria-label="Fruit" />
        <SelectContent>
          <SelectItem value="Apple">Apple</SelectItem>
          <SelectItem value="Banana">Banana</SelectItem>
        </SelectContent>
      </SelectRoot>
    </>,
  )
  for (const [role, letter] of [
    ['button', 's'],
    ['combobox', 'b'],
  ] as const) {
    const opener = page.getByRole(role)
    opener.element().focus()
    await userEvent.keyboard('{Enter}')
    await expect.element(opener).toHaveAttribute('aria-expanded', 'true')
    await userEvent.keyboard(`${letter}{Enter}`)
  }
  expect(chosen).toEqual(['Save', 'Banana'])
})
