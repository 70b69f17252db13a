import { useState } from 'react'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from '#src/lib/testing/render.tsx'
import { bindParts } from './bind-parts.ts'
import { createChange } from './change.ts'
import { defineComponent } from './define-component.ts'

const toggle = defineComponent({
  name: 'toggle',
  options: { pressed: 'boolean', defaultPressed: 'boolean', onPressedChange: 'callback' },
  state: options => ({ pressed: options.pressed ?? options.defaultPressed ?? false }),
  sync: options => (options.pressed === undefined ? {} : { pressed: options.pressed }),
  api: context => {
    const change = createChange(context)
    return {
      press: (event: Event) => change('pressed', !context.store.get().pressed, { reason: 'press', event }),
    }
  },
  slots: define => ({
    root: define({
      state: state => ({ pressed: state.pressed }),
      attrs: state => ({ type: 'button', 'aria-pressed': String(state.pressed) }),
      press: (view, event) => void view.api.press(event),
    }),
  }),
})
const Toggle = bindParts(toggle, { root: 'button' })

test('shows its state and changes it when pressed', async () => {
  render(<Toggle.Root defaultPressed>Bold</Toggle.Root>)
  const button = page.getByRole('button', { name: 'Bold' })
  await expect.element(button).toHaveAttribute('aria-pressed', 'true')
  await userEvent.click(button)
  await expect.element(button).toHaveAttribute('aria-pressed', 'false')
})

test('a controlled toggle shows what the page passes', async () => {
  const changes: unknown[] = []
  const Page = () => {
    const [pressed, setPressed] = useState(false)
    return (
      <Toggle.Root
        pressed={pressed}
        onPressedChange={(next, { source }) => {
          changes.push([next, source])
          if (changes.length > 1) setPressed(next)
        }}
        className={({ pressed }) => (pressed ? 'on' : 'off')}
      >
        Bold
      </Toggle.Root>
    )
  }
  render(<Page />)
  const button = page.getByRole('button', { name: 'Bold' })
  await userEvent.click(button)
  await expect.element(button).toHaveAttribute('aria-pressed', 'false')
  await userEvent.click(button)
  await expect.element(button).toHaveAttribute('aria-pressed', 'true')
  await expect.element(button).toHaveClass('on')
  expect(changes).toEqual([
    [true, 'mouse'],
    [true, 'mouse'],
  ])
})
