import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from '#src/lib/testing/render.tsx'
import { onNativeValue, setNativeValue, type ValueEvent } from './native-value.ts'

const nextTask = () => new Promise(resolve => setTimeout(resolve))

function field() {
  const typed: string[] = []
  render(
    <form>
      <input aria-label="Name" defaultValue="Ada" onChange={event => typed.push(event.target.value)} />
    </form>,
  )
  const input = page.getByLabelText('Name').element()
  if (!(input instanceof HTMLInputElement) || !input.form) throw new Error('no field')
  return { input, form: input.form, typed }
}

test('tells writes, typing and resets apart, and leaves the field as it was', async () => {
  const { input, form, typed } = field()
  const before = Object.getOwnPropertyDescriptor(input, 'value')
  const seen: [ValueEvent, string][] = []
  const stop = onNativeValue(input, kind => seen.push([kind, input.value]))
  input.value = 'Eve'
  await userEvent.type(input, 'l')
  expect(typed).toEqual(['Evel'])

  const refuse = (event: Event) => event.preventDefault()
  form.addEventListener('reset', refuse)
  form.reset()
  await nextTask()
  form.removeEventListener('reset', refuse)
  form.reset()
  expect(seen).toEqual([
    ['write', 'Eve'],
    ['input', 'Evel'],
  ])
  await nextTask()
  expect(seen.slice(2)).toEqual([['reset', 'Ada']])

  stop()
  expect(Object.getOwnPropertyDescriptor(input, 'value')).toEqual(before)
})

test('a value set as the user reaches the page like typing', () => {
  const { input, typed } = field()
  const seen: ValueEvent[] = []
  const stop = onNativeValue(input, kind => seen.push(kind))
  setNativeValue(input, 'Grace', { asUser: true })
  expect(seen).toEqual(['input'])
  expect(typed).toEqual(['Grace'])
  setNativeValue(input, 'Grace')
  setNativeValue(input, 'Mary')
  expect(seen).toEqual(['input', 'write'])
  stop()
})
