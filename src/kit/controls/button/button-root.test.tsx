import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from '#src/lib/testing/render.tsx'
import { ButtonRoot, type ButtonRootProps } from './button-root.tsx'

const button = page.getByRole('button')

test('a button is pending until its action settles, and shows what went wrong until the next press', async () => {
  const presses: PromiseWithResolvers<void>[] = []
  const prevented: boolean[] = []
  const press = () => {
    const result = Promise.withResolvers<void>()
    presses.push(result)
    return result.promise
  }
  const { host } = render(
    <ButtonRoot onClick={press} className={({ error }) => (error ? 'failed' : '')}>
      Send
    </ButtonRoot>,
  )
  host.addEventListener('click', event => prevented.push(event.defaultPrevented))
  await userEvent.click(button)
  await expect.element(button).toHaveAttribute('aria-busy', 'true')
  await userEvent.click(button, { force: true })
  expect(prevented).toEqual([false, true])
  expect(presses).toHaveLength(1)

  presses[0]?.reject(new Error('offline'))
  await expect.element(button).toHaveClass('failed')
  await expect.element(button).not.toHaveAttribute('data-pending')
  await userEvent.click(button)
  await expect.element(button).not.toHaveClass('failed')
  expect(presses).toHaveLength(2)
})

const reported: readonly { name: string; className: ButtonRootProps['className']; leaves?: boolean }[] = [
  { name: 'its button has gone meanwhile', className: ({ error }) => (error ? 'failed' : ''), leaves: true },
  { name: 'its button shows only that it waits', className: ({ pending }) => (pending ? 'waits' : '') },
  { name: 'its button looks the same', className: 'red' },
]
test.each(reported)('a failure is reported when $name', async ({ className, leaves }) => {
  const report = vi.spyOn(window, 'reportError').mockImplementation(() => {})
  const press = Promise.withResolvers<void>()
  const { unmount } = render(
    <ButtonRoot className={className} onClick={() => press.promise}>
      Leave
    </ButtonRoot>,
  )
  await userEvent.click(button)
  if (leaves) unmount()
  const failure = new Error('offline')
  press.reject(failure)
  await expect.poll(() => report.mock.calls).toEqual([[failure]])
  report.mockRestore()
})

test('an element of another kind is pressed with the keys of a button', async () => {
  const sources: string[] = []
  render(
    <ButtonRoot render={<div />} onClick={(_event, { source }) => sources.push(source)}>
      Open
    </ButtonRoot>,
  )
  await expect.element(button).toHaveAttribute('tabindex', '0')
  await userEvent.keyboard('{Tab}{Enter>3/}')
  expect(sources.splice(0)).toEqual(['keyboard'])
  await userEvent.keyboard('{ >}')
  expect(sources).toEqual([])
  await userEvent.keyboard('{/ }')
  expect(sources).toEqual(['keyboard'])
})

test.each([
  { name: 'a button', props: { disabled: true }, shown: { disabled: '', 'aria-disabled': null } },
  {
    name: 'a button that keeps its focus',
    props: { disabled: true, focusableWhenDisabled: true } satisfies ButtonRootProps,
    shown: { disabled: null, 'aria-disabled': 'true' },
  },
  {
    name: 'a link',
    props: { disabled: true, render: <a href="#there">There</a> },
    shown: { disabled: null, 'aria-disabled': 'true', tabindex: '-1', role: null, type: null },
  },
])('$name says that it is disabled', ({ props, shown }) => {
  let presses = 0
  const { host } = render(<ButtonRoot {...props} onClick={() => presses++} />)
  const element = host.firstElementChild as HTMLElement
  element.click()
  const attributes = Object.keys(shown).map(name => [name, element.getAttribute(name)])
  expect(Object.fromEntries(attributes)).toEqual(shown)
  expect(presses).toBe(0)
  expect(location.hash).toBe('')
})

test('a disabled fieldset disables its buttons', async () => {
  const Form = ({ busy }: { busy: boolean }) => (
    <fieldset disabled={busy}>
      <ButtonRoot>Save</ButtonRoot>
    </fieldset>
  )
  const { rerender } = render(<Form busy />)
  await expect.element(button).toHaveAttribute('data-disabled')
  rerender(<Form busy={false} />)
  await expect.element(button).not.toHaveAttribute('data-disabled')
})
