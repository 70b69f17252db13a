import '#design/sheets.css'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from '#src/lib/testing/render.tsx'
import { AskCard } from './ask-card.tsx'

const options = [
  { value: 'a', label: 'One' },
  { value: 'b', label: 'Two', recommended: true },
  { value: 'c', label: 'Off', disabled: true },
  { value: 'd', label: 'Elsewhere', alone: true },
]
const choice = (name: string) => page.getByRole('button', { name: `${name}: Tide` })

test('a digit picks an option, but not with another key, in a text or of what can’t be picked', async () => {
  const onAnswer = vi.fn()
  const textAnswer = { label: 'Your answer', onSubmit: vi.fn() }
  render(<AskCard asker="Tide" layout="list" options={options} onAnswer={onAnswer} textAnswer={textAnswer} />)
  choice('One').element().focus()
  await userEvent.keyboard('3{Control>}1{/Control}9')
  expect(onAnswer).not.toHaveBeenCalled()
  await userEvent.keyboard('2')
  expect(onAnswer.mock.calls).toEqual([['b']])

  const field = page.getByRole('textbox', { name: 'Your answer' })
  const send = page.getByRole('button', { name: 'Your answer' })
  await userEvent.type(field, '  ')
  await expect.element(send).toBeDisabled()
  await userEvent.type(field, '2{Enter}')
  expect(textAnswer.onSubmit.mock.calls).toEqual([['2']])
  await expect.element(field).toHaveValue('')
  expect(onAnswer).toHaveBeenCalledOnce()
})

test('an answer on its way locks the others; when it fails, the card says so and takes another', async () => {
  const { promise, reject } = Promise.withResolvers<void>()
  const onAnswer = vi.fn(() => promise)
  render(<AskCard asker="Tide" request="Which?" options={options} onAnswer={onAnswer} />)
  await userEvent.click(choice('One'))
  await expect.element(choice('One')).toHaveAttribute('aria-pressed', 'true')
  await expect.element(choice('Two')).toHaveAttribute('aria-disabled', 'true')
  await userEvent.keyboard('2')
  expect(onAnswer).toHaveBeenCalledOnce()
  reject(new Error('Not now'))
  await expect.element(page.getByRole('alert')).toHaveTextContent('Not now')
  await userEvent.click(choice('Two'))
  expect(onAnswer).toHaveBeenLastCalledWith('b')
})

test('several answers go together, but for what can only be picked alone', async () => {
  const onAnswerMany = vi.fn()
  render(<AskCard asker="Tide" multiple options={options} onAnswerMany={onAnswerMany} />)
  const send = page.getByRole('button', { name: 'Send answers: Tide' })
  await expect.element(send).toBeDisabled()
  await userEvent.click(choice('Elsewhere'))
  await userEvent.click(choice('Two'))
  await expect.element(choice('Elsewhere')).toHaveAttribute('aria-pressed', 'false')
  await expect.element(send).toHaveTextContent('Send')
  await userEvent.keyboard('1')
  await expect.element(send).toHaveTextContent('Send 2 answers')
  await userEvent.click(send)
  expect(onAnswerMany.mock.calls).toEqual([[['b', 'a']]])
})

test('who can’t answer reads why', async () => {
  const onAnswer = vi.fn()
  const blocked = 'Only the person this is for can answer it.'
  render(<AskCard asker="Tide" options={options} blocked={blocked} onAnswer={onAnswer} />)
  await expect.element(choice('One')).toBeDisabled()
  await expect.element(choice('One')).toHaveAccessibleDescription(blocked)
})
