import type { FormEvent } from 'react'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import type { ChangeDetails } from '#kit/core/state/change.ts'
import { render } from '#src/lib/testing/render.tsx'
import { FieldError, FieldLabel, FieldRoot } from '../field/field-parts.tsx'
import { RadioGroup, type RadioGroupProps, RadioIndicator, RadioRoot } from './radio-parts.tsx'

const radio = (name: string) => page.getByRole('radio', { name })
const checked = () => document.querySelector('[role="radio"][data-checked]')?.textContent ?? null
const focused = () => document.activeElement?.textContent

/** Three choices, of which the second can't be taken. */
const Sizes = (props: RadioGroupProps) => (
  <RadioGroup aria-label="Size" {...props}>
    {['Small', 'Medium', 'Large'].map(size => (
      <RadioRoot key={size} value={size} disabled={size === 'Medium'}>
        {size}
      </RadioRoot>
    ))}
  </RadioGroup>
)

test('arrow keys choose among the radios that can be taken, with one tab stop', async () => {
  const changes: string[] = []
  render(
    <>
      <button>Before</button>
      <Sizes onValueChange={(value, { reason, source }) => changes.push(`${value} ${reason} ${source}`)} loop={false} />
      <button>After</button>
    </>,
  )
  await userEvent.click(page.getByText('Before'))
  await userEvent.tab()
  expect([focused(), checked()]).toEqual(['Small', null])
  await userEvent.keyboard('{ArrowDown}')
  expect([focused(), checked()]).toEqual(['Large', 'Large'])
  await userEvent.keyboard('{ArrowRight}{Shift>}{ArrowUp}{/Shift}{Home}')
  expect([focused(), checked()]).toEqual(['Large', 'Large'])
  await userEvent.tab()
  expect(focused()).toBe('After')
  await userEvent.click(radio('Small'))
  await userEvent.tab({ shift: true })
  expect(focused()).toBe('Before')
  await userEvent.tab()
  expect(focused()).toBe('Small')
  expect(changes).toEqual(['Large list-navigation keyboard', 'Small item-press mouse'])
})

test.each<[string, RadioGroupProps, string | null]>([
  ['right-to-left text turns the arrows round', { dir: 'rtl', defaultValue: 'Large' }, 'Small'],
  ['a read-only group keeps its value', { readOnly: true, defaultValue: 'Large' }, 'Large'],
  ['a page that controls the value may ignore a change', { value: 'Large' }, 'Large'],
])('%s', async (_, props, expected) => {
  render(<Sizes {...props} />)
  await userEvent.tab()
  await userEvent.keyboard('{ArrowLeft}')
  expect([focused(), checked()]).toEqual(['Small', expected])
})

test('a disabled group lets nobody in, not even by a label', async () => {
  render(
    <RadioGroup disabled>
      <label>
        <RadioRoot value="a" />
        <span>Label</span>
      </label>
    </RadioGroup>,
  )
  await userEvent.tab()
  expect(document.activeElement).toBe(document.body)
  await userEvent.click(page.getByText('Label'), { force: true })
  expect(document.activeElement).toBe(document.body)
  await expect.element(radio('Label')).toHaveAttribute('tabindex', '-1')
  expect(checked()).toBeNull()
})

test('a form asks for a choice, sends it, and takes it back', async () => {
  const submit = vi.fn<(event: FormEvent) => void>(event => event.preventDefault())
  const change = vi.fn<(value: string | null, details: ChangeDetails) => void>()
  const { host } = render(
    <form onSubmit={submit}>
      <FieldRoot>
        <FieldLabel>Which size?</FieldLabel>
        <Sizes required aria-label={undefined} onValueChange={change} />
        <FieldError match="valueMissing">Choose one</FieldError>
      </FieldRoot>
    </form>,
  )
  await userEvent.click(page.getByText('Which size?'))
  expect([focused(), checked()]).toEqual(['Small', null])
  await expect.element(page.getByRole('radiogroup', { name: 'Which size?' })).toBeVisible()
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByText('Choose one')).toBeVisible()
  expect(submit).not.toHaveBeenCalled()
  await userEvent.keyboard('{ArrowUp}{Enter>2/}')
  expect(submit).toHaveBeenCalledTimes(1)
  const form = host.querySelector('form') as HTMLFormElement
  expect([...new FormData(form).values()]).toEqual(['Large'])
  form.reset()
  await expect.poll(checked).toBeNull()
  expect(change.mock.calls.map(([value, { reason }]) => [value, reason])).toEqual([
    ['Large', 'list-navigation'],
    [null, 'reset'],
  ])
})

test('indicators move only after the first choice', async () => {
  const sheet = document.head.appendChild(document.createElement('style'))
  sheet.textContent = `.dot { transition: opacity 60s }
    .dot:is([data-starting-style], [data-ending-style]) { opacity: 0 }`
  render(
    <RadioGroup defaultValue="a">
      {['a', 'b'].map(value => (
        <RadioRoot key={value} value={value}>
          {value}
          <RadioIndicator className="dot" id={value} />
        </RadioRoot>
      ))}
    </RadioGroup>,
  )
  const dot = (id: string) =>
    document
      .getElementById(id)
      ?.getAttributeNames()
      .filter(name => name.endsWith('style'))
  expect([dot('a'), dot('b')]).toEqual([[], undefined])
  await userEvent.click(radio('b'))
  expect(dot('a')).toContain('data-ending-style')
  await expect.poll(() => dot('b')).toEqual([])
  document.getAnimations().forEach(animation => animation.finish())
  await expect.poll(() => dot('a')).toBeUndefined()
  sheet.remove()
})
