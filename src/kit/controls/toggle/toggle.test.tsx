import { beforeEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { createController } from '#kit/core/declaring/controller.ts'
import { withSource } from '#kit/core/state/change-source.ts'
import { render } from '#src/lib/testing/render.tsx'
import type { ToggleGroupApi } from './toggle-group-api.ts'
import { ToggleGroup, type ToggleGroupProps, ToggleRoot, type ToggleRootProps } from './toggle-parts.tsx'

/** What the group reports, with the reasons. */
const reports: string[] = []
beforeEach(() => {
  reports.length = 0
})

type FormatProps = ToggleGroupProps & { readonly toggles?: Readonly<Record<string, ToggleRootProps>> }
const Format = ({ toggles = {}, ...props }: FormatProps) => (
  <ToggleGroup
    aria-label="Format"
    onValueChange={(value, { reason }) => reports.push(`${value.join('+') || 'none'} ${reason}`)}
    {...props}
  >
    {['bold', 'italic', 'code'].map(value => (
      <ToggleRoot key={value} value={value} {...toggles[value]}>
        {value}
      </ToggleRoot>
    ))}
  </ToggleGroup>
)
const toggle = (name: string) => page.getByRole('button', { name })
const pressed = () => [...document.querySelectorAll('[aria-pressed=true]')].map(({ textContent }) => textContent)
const focused = () => document.activeElement?.textContent
const stops = () => [...document.querySelectorAll('button[tabindex="0"]')].map(({ textContent }) => textContent)

test('a toggle alone is pressed and released, unless the page keeps or refuses that', async () => {
  const changes: boolean[] = []
  const { rerender } = render(<ToggleRoot onPressedChange={next => changes.push(next)}>Mute</ToggleRoot>)
  await userEvent.click(toggle('Mute'))
  expect(pressed()).toEqual(['Mute'])
  await userEvent.keyboard('{Enter}')
  expect(changes).toEqual([true, false])

  rerender(<ToggleRoot onPressedChange={(_, details) => details.cancel()}>Mute</ToggleRoot>)
  await userEvent.click(toggle('Mute'))
  rerender(<ToggleRoot pressed={false}>Mute</ToggleRoot>)
  await userEvent.click(toggle('Mute'))
  expect(pressed()).toEqual([])
})

test('a group holds one value, or several in the order of its toggles', async () => {
  const { rerender } = render(<Format defaultValue={['bold']} deselectable={false} />)
  await userEvent.click(toggle('bold'))
  await userEvent.click(toggle('code'))
  expect(pressed()).toEqual(['code'])
  expect(reports.splice(0)).toEqual(['code item-press'])

  rerender(<Format key="several" multiple />)
  await userEvent.click(toggle('code'))
  await userEvent.click(toggle('bold'))
  await userEvent.click(toggle('code'))
  expect(reports).toEqual(['code item-press', 'bold+code item-press', 'bold item-press'])
})

test('a toggle that the page refuses leaves its group as it is, also for agents', async () => {
  const controller = createController<ToggleGroupApi>()
  const refuse: ToggleRootProps = { onPressedChange: (_, { cancel }) => cancel() }
  render(<Format controller={controller} multiple toggles={{ italic: refuse }} />)
  await userEvent.click(toggle('italic'))
  expect(withSource('agent', () => controller.setValue(['bold', 'italic']))).toBe(false)
  expect(pressed()).toEqual([])
  expect(controller.setValue(['italic', 'bold', 'bold'])).toBe(true)
  expect(reports).toEqual(['bold+italic imperative'])
  await expect.poll(pressed).toEqual(['bold', 'italic'])
})

test('the group is one tab stop, first at the pressed toggle, then where the focus was', async () => {
  render(
    <>
      <Format defaultValue={['italic']} toggles={{ code: { disabled: true } }} />
      <input />
    </>,
  )
  expect(stops()).toEqual(['italic'])
  await userEvent.tab()
  await userEvent.keyboard('{ArrowDown}{Shift>}{ArrowRight}{/Shift}')
  expect(focused()).toBe('italic')
  await userEvent.keyboard('{ArrowRight}')
  expect(focused()).toBe('code')
  await userEvent.keyboard('{Enter}')
  await userEvent.click(toggle('code'), { force: true })
  expect(reports).toEqual([])

  await userEvent.tab()
  await userEvent.tab({ shift: true })
  expect(focused()).toBe('code')
  await userEvent.keyboard('{ArrowRight}')
  expect(focused()).toBe('bold')
})

test('a disabled toggle stays reachable in a group only', async () => {
  const { rerender } = render(<ToggleRoot disabled>Mute</ToggleRoot>)
  await expect.element(toggle('Mute')).toHaveAttribute('disabled')
  await expect.element(toggle('Mute')).not.toHaveAttribute('aria-disabled')

  const Group = ({ disabled }: { readonly disabled: boolean }) => (
    <fieldset disabled={disabled}>
      <ToggleGroup render={<section />} data-testid="group">
        <ToggleRoot render={<div />}>Mute</ToggleRoot>
      </ToggleGroup>
    </fieldset>
  )
  rerender(<Group disabled />)
  await expect.element(toggle('Mute')).toHaveAttribute('aria-disabled', 'true')
  await expect.element(toggle('Mute')).toHaveAttribute('tabindex', '0')
  await expect.element(page.getByTestId('group')).toHaveAttribute('data-disabled')
  rerender(<Group disabled={false} />)
  await expect.element(toggle('Mute')).not.toHaveAttribute('aria-disabled')
  await userEvent.tab()
  await userEvent.keyboard(' ')
  await expect.poll(pressed).toEqual(['Mute'])
})

test('a value that the page holds is shown by every toggle at once', () => {
  const shown = new Set<string>()
  const className: ToggleRootProps['className'] = ({ pressed: isPressed }) => {
    shown.add(String(isPressed))
    return ''
  }
  const { rerender } = render(<Format value={[]} toggles={{ bold: { className } }} />)
  shown.clear()
  rerender(<Format value={['bold']} toggles={{ bold: { className } }} />)
  expect([...shown]).toEqual(['true'])
})
