import '#design/sheets.css'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { NewChatDialog } from './new-chat-dialog.tsx'
import { PeoplePickerField, PersonPickerItem } from './people-picker-field.tsx'
import { PeoplePicker, PeoplePickerList } from './people-picker.tsx'
import { PickPeopleDialog } from './pick-people-dialog.tsx'
import * as pickerExamples from './picker.examples.tsx'

const entries = (...names: string[]) => names.map(name => ({ id: name.toLowerCase(), member: { name } }))
const option = (name: string) => page.getByRole('option', { name })

test('everybody can use it in each of its states', () => checkExamples(pickerExamples))

test('a chat starts once, with the people and the bots apart', async () => {
  let answer: (value: unknown) => void = () => {}
  const onCreate = vi.fn(() => new Promise(resolve => (answer = resolve)))
  const onClose = vi.fn()
  const bots = entries('Scout')
  render(<NewChatDialog people={entries('Ana', 'Bo')} bots={bots} onCreate={onCreate} onClose={onClose} />)

  await userEvent.keyboard('bo')
  await expect.element(page.getByText('1 match')).toBeVisible()
  await userEvent.keyboard('{Enter}')
  await userEvent.click(option('Scout'))
  await userEvent.click(option('Ana'))
  await expect.element(page.getByText('3 picked')).toBeVisible()
  await userEvent.fill(page.getByRole('textbox', { name: 'Name' }), '  ')
  await userEvent.keyboard('{Enter}{Enter}')
  expect(onCreate.mock.calls).toEqual([[{ kind: 'chat', name: '', people: ['bo', 'ana'], bots: ['scout'] }]])
  await expect.element(page.getByRole('button', { name: 'Start with a call' })).toBeDisabled()
  answer(undefined)
  await expect.poll(() => onClose.mock.calls.length).toBe(1)
})

test('a failed start keeps what was picked', async () => {
  const onCreate = vi.fn().mockRejectedValue(new Error('They blocked you'))
  render(<NewChatDialog people={entries('Ana')} bots={[]} onCreate={onCreate} onClose={vi.fn()} />)
  await userEvent.click(option('Ana'))
  await userEvent.click(page.getByRole('button', { name: 'Start with a call' }))
  await expect.element(page.getByRole('button', { name: 'Start chat' })).toBeEnabled()
  await expect.element(page.getByText('1 picked')).toBeVisible()
  expect(onCreate.mock.calls[0]?.[0]).toMatchObject({ kind: 'voice', people: ['ana'] })
})

test('at the limit only picked people can be pressed; Backspace takes the last one out', async () => {
  const onPick = vi.fn()
  const props = { title: 'Add', description: '', action: () => 'Add them', onPick, onClose: vi.fn() }
  render(<PickPeopleDialog {...props} people={entries('Ana', 'Bo', 'Cy')} max={2} />)
  await userEvent.click(option('Cy'))
  await userEvent.click(option('Ana'))
  await expect.element(page.getByText('2 of up to 2 picked')).toBeVisible()
  await expect.element(option('Bo')).toHaveAttribute('aria-disabled', 'true')
  await userEvent.click(page.getByRole('combobox', { name: 'Find someone' }))
  await userEvent.keyboard('x{Backspace}{Backspace}')
  await expect.element(option('Bo')).not.toHaveAttribute('aria-disabled')
  await userEvent.click(option('Bo'))
  await userEvent.click(page.getByRole('button', { name: 'Remove Cy' }))
  await userEvent.click(page.getByRole('button', { name: 'Add them' }))
  expect(onPick).toHaveBeenCalledExactlyOnceWith(['bo'])
})

test('where one is picked, the last one chosen stays', async () => {
  const onPickedChange = vi.fn()
  render(
    <PeoplePicker onPickedChange={onPickedChange}>
      <PeoplePickerField find={name => ({ name })} label="Find" placeholder="Find" />
      <PeoplePickerList>
        {entries('Ana', 'Bo').map(({ id, member }) => (
          <PersonPickerItem key={id} value={id} member={member} />
        ))}
      </PeoplePickerList>
    </PeoplePicker>,
  )
  await userEvent.click(option('Ana'))
  await userEvent.click(option('Bo'))
  await userEvent.click(option('Bo'))
  expect(onPickedChange.mock.calls).toEqual([[['ana']], [['bo']], [['bo']]])
})
