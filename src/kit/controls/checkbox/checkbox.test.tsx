import { type FormEvent, useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import type { ChangeDetails } from '#kit/core/state/change.ts'
import { render } from '#src/lib/testing/render.tsx'
import { FieldError, FieldLabel, FieldRoot } from '../field/field-parts.tsx'
import type { Checked } from './checkbox.ts'
import type { CheckboxGroup } from './checkbox-group.ts'
import { CheckboxIndicator, CheckboxRoot, SwitchRoot, SwitchThumb } from './checkbox-parts.tsx'

const checkbox = (name?: string) => page.getByRole('checkbox', { name })
const formData = () => {
  const form = document.querySelector('form') ?? undefined
  return [...new FormData(form)].map(([name, value]) => `${name}=${typeof value === 'string' ? value : 'file'}`).join()
}

test('a press turns a mixed checkbox on, then off, and its form with it', async () => {
  const changes: string[] = []
  const changed = vi.fn<(event: Event) => void>()
  const note = (checked: Checked, { reason, source }: ChangeDetails) => changes.push(`${checked} ${reason} ${source}`)
  const { host } = render(
    <form>
      <CheckboxRoot aria-label="All" name="all" defaultChecked="indeterminate" onCheckedChange={note} />
      <CheckboxRoot aria-label="Locked" readOnly onCheckedChange={note} />
      <CheckboxRoot aria-label="Off" disabled onCheckedChange={note} />
    </form>,
  )
  host.addEventListener('change', changed)
  const all = checkbox('All')
  await expect.element(all).toHaveAttribute('aria-checked', 'mixed')
  await userEvent.click(all)
  await expect.element(all).toHaveAttribute('aria-checked', 'true')
  expect(formData()).toBe('all=on')
  expect(changed).toHaveBeenCalledTimes(1)
  await userEvent.keyboard(' ')
  await expect.element(all).toHaveAttribute('data-unchecked')
  expect(formData()).toBe('')
  await userEvent.click(checkbox('Locked'))
  await userEvent.click(checkbox('Off'), { force: true })
  host.querySelector('form')?.reset()
  await expect.element(all).toHaveAttribute('data-indeterminate')
  expect(changes).toEqual(['true press mouse', 'false press keyboard', 'indeterminate reset programmatic'])
})

test('Enter submits the form once, and Space presses what is no button when it is released', async () => {
  const submit = vi.fn<(event: FormEvent) => void>(event => event.preventDefault())
  render(
    <form onSubmit={submit}>
      <CheckboxRoot render={<div />} />
    </form>,
  )
  const element = checkbox().element() as HTMLElement
  element.focus()
  await userEvent.keyboard('{Enter>2/}')
  expect(submit).toHaveBeenCalledTimes(1)
  await userEvent.keyboard('{ >}')
  await expect.element(checkbox()).not.toBeChecked()
  await userEvent.keyboard('{/ }')
  await expect.element(checkbox()).toBeChecked()
})

test('a field labels a checkbox, and tells when it must be on', async () => {
  render(
    <form>
      <FieldRoot name="terms">
        <FieldLabel>I agree</FieldLabel>
        <CheckboxRoot required />
        <FieldError match="valueMissing">Please agree</FieldError>
      </FieldRoot>
      <button>Send</button>
    </form>,
  )
  await userEvent.click(page.getByRole('button', { name: 'Send' }))
  await expect.element(page.getByText('Please agree')).toBeVisible()
  await expect.element(checkbox('I agree')).toHaveFocus()
  await userEvent.click(page.getByText('I agree'))
  await expect.element(checkbox('I agree')).toBeChecked()
  await expect.element(page.getByText('Please agree')).not.toBeInTheDocument()
  expect(formData()).toBe('terms=on')
})

test('the indicator leaves when its transition is over', async () => {
  const Controlled = () => {
    const [checked, setChecked] = useState<boolean | 'indeterminate'>(true)
    return (
      <CheckboxRoot checked={checked} onCheckedChange={setChecked}>
        <CheckboxIndicator style={{ transition: 'opacity 60s' }} className="tick" />
      </CheckboxRoot>
    )
  }
  const sheet = document.head.appendChild(document.createElement('style'))
  sheet.textContent = '.tick:is([data-starting-style], [data-ending-style]) { opacity: 0 }'
  render(<Controlled />)
  const tick = () => document.querySelector('.tick')
  expect(tick()?.hasAttribute('data-starting-style')).toBe(false)
  await userEvent.click(checkbox())
  expect(tick()?.getAttributeNames()).toContain('data-ending-style')
  document.getAnimations().forEach(animation => animation.finish())
  await expect.poll(tick).toBeNull()
  await userEvent.click(checkbox())
  await expect.poll(() => tick()?.getAttributeNames()).toContain('data-checked')
  sheet.remove()
})

test('a switch is on or off', async () => {
  render(
    <SwitchRoot aria-label="Sound">
      <SwitchThumb data-testid="thumb" />
    </SwitchRoot>,
  )
  const sound = page.getByRole('switch', { name: 'Sound' })
  await expect.element(sound).toHaveAttribute('aria-checked', 'false')
  await userEvent.click(sound)
  await expect.element(sound).toHaveAttribute('aria-checked', 'true')
  await expect.element(page.getByTestId('thumb')).toHaveAttribute('data-checked')
})

/** Two children, of which the second can't be changed. */
function createGroup() {
  const on = new Set(['one'])
  const elements = new Map<string, { readonly element: HTMLElement; readonly isBlocked: () => boolean }>()
  const listeners = new Set<() => void>()
  const values = () => [...elements.keys()]
  const put = (value: string, isOn: boolean) => {
    if (elements.get(value)?.isBlocked()) return
    if (isOn) on.add(value)
    else on.delete(value)
  }
  const tell = () => {
    listeners.forEach(listener => listener())
    return true
  }
  const group: CheckboxGroup = {
    name: 'child',
    checked: value => on.has(value),
    parentChecked: () => (on.size === 0 ? false : on.size === elements.size || 'indeterminate'),
    allEnabledChecked: () => values().every(value => on.has(value) || elements.get(value)?.isBlocked()),
    setChild: (value, isOn) => {
      put(value, isOn)
      return tell()
    },
    setAll: isOn => {
      values().forEach(value => put(value, isOn))
      return tell()
    },
    childIds: () => [...elements.values()].map(({ element }) => element.id),
    register: (value, element, isBlocked) => {
      elements.set(value, { element, isBlocked })
      tell()
      return () => elements.delete(value)
    },
    subscribe: listener => {
      listeners.add(listener)
      return () => listeners.delete(listener)
    },
    formOwner: () => null,
    internal: { parentCheckedIn: () => false, refreshChildren: tell },
  }
  return () => group
}

test('a parent turns all children on that it can, then off', async () => {
  const group = createGroup()
  render(
    <form>
      <CheckboxRoot aria-label="All" group={group} parent />
      <CheckboxRoot aria-label="One" group={group} value="one" id="one" />
      <CheckboxRoot aria-label="Two" group={group} value="two" id="two" disabled />
      <CheckboxRoot aria-label="Three" group={group} value="three" id="three" />
    </form>,
  )
  const states = () =>
    checkbox()
      .elements()
      .map(element => element.getAttribute('aria-checked'))
  await expect.element(checkbox('All')).toHaveAttribute('aria-controls', 'one two three')
  expect(states()).toEqual(['mixed', 'true', 'false', 'false'])
  await userEvent.click(checkbox('All'))
  await expect.poll(states).toEqual(['mixed', 'true', 'false', 'true'])
  await userEvent.click(checkbox('All'))
  await expect.poll(states).toEqual(['false', 'false', 'false', 'false'])
  await userEvent.click(checkbox('Three'))
  await expect.poll(states).toEqual(['mixed', 'false', 'false', 'true'])
  expect(formData()).toBe('child=three')
})
