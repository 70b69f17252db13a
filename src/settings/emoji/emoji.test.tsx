import '#design/sheets.css'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { emojiNameOf } from './emoji-name.ts'
import { EmojiRow } from './emoji-row.tsx'
import * as emojiExamples from './emoji.examples.tsx'

test('everybody can use them', () => checkExamples(emojiExamples))

test.each([
  ['Party Parrot!.GIF', 'party_parrot_'],
  ['a.png', 'emoji'],
  ['v1.2 final.png', 'v1_2_final'],
  [`${'x'.repeat(40)}.png`, 'x'.repeat(32)],
])('%s gives the name %s', (file, name) => {
  expect(emojiNameOf(file)).toBe(name)
})

test('a new name is saved once, and stays with the reason when it is refused', async () => {
  const onRename = vi.fn(async () => {
    throw new Error('That emoji name is already taken')
  })
  const emoji = { id: 'e1', name: 'party', url: 'data:,' }
  render(<EmojiRow emoji={emoji} onRename={onRename} onRemove={() => {}} />)
  const field = page.getByRole('textbox', { name: 'Name of the party emoji' })
  await userEvent.fill(field, ' PARTY ')
  await userEvent.keyboard('{Enter}')
  await expect.element(field).toHaveValue('party')
  await userEvent.fill(field, 'par-ty')
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByRole('alert')).toHaveTextContent('Emoji names are 2 to 32 letters')
  expect(onRename).not.toHaveBeenCalled()

  await userEvent.fill(field, 'Parrot')
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByRole('alert')).toHaveTextContent('That emoji name is already taken')
  await expect.element(field).toHaveValue('Parrot')
  expect(onRename.mock.calls).toEqual([['e1', 'parrot']])
  await userEvent.click(field)
  await userEvent.keyboard('{Escape}')
  await expect.element(field).toHaveValue('party')
})
