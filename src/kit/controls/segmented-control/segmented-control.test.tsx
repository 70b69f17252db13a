import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from '#src/lib/testing/render.tsx'
import { FieldLabel, FieldRoot } from '../field/field-parts.tsx'
import {
  SegmentedControlIndicator,
  SegmentedControlItem,
  SegmentedControlRoot,
  type SegmentedControlRootProps,
} from './segmented-control-parts.tsx'

const Views = (props: SegmentedControlRootProps) => (
  <SegmentedControlRoot style={{ position: 'relative', width: 300 }} {...props}>
    <SegmentedControlIndicator data-testid="indicator" followHover />
    {['Board', 'List', 'Calendar'].map(view => (
      <SegmentedControlItem key={view} value={view} style={{ width: 80 }}>
        {view}
      </SegmentedControlItem>
    ))}
  </SegmentedControlRoot>
)

const item = (name: string) => page.getByRole('radio', { name })
const indicator = page.getByTestId('indicator')
const left = () => (indicator.element() as HTMLElement).style.getPropertyValue('--segmented-control-indicator-left')
const leftOf = (name: string) => {
  const element = item(name).element() as HTMLElement
  return `${element.offsetLeft}px`
}

test('the indicator goes to the chosen item, and to the one under the mouse', async () => {
  render(<Views />)
  await expect.element(indicator).not.toHaveAttribute('data-visible')
  expect(left()).toBe('')
  await userEvent.click(item('List'))
  await expect.poll(left).toBe(leftOf('List'))
  await expect.element(indicator).toHaveAttribute('data-activation-direction', 'none')
  await userEvent.keyboard('{ArrowRight}')
  await expect.element(item('Calendar')).toBeChecked()
  await expect.element(indicator).toHaveAttribute('data-activation-direction', 'right')
  await userEvent.hover(item('Board'))
  await expect.poll(left).toBe(leftOf('Board'))
  await userEvent.unhover(item('Board'))
  await expect.poll(left).toBe(leftOf('Calendar'))
})

test('a vertical one moves down, and a field around it names and disables it', async () => {
  const Field = ({ disabled }: { readonly disabled: boolean }) => (
    <FieldRoot disabled={disabled}>
      <FieldLabel>View</FieldLabel>
      <Views orientation="vertical" defaultValue="Board" style={{ display: 'grid' }} />
    </FieldRoot>
  )
  const { rerender } = render(<Field disabled={false} />)
  const group = page.getByRole('radiogroup', { name: 'View' })
  await expect.element(group).toHaveAttribute('aria-orientation', 'vertical')
  await userEvent.click(item('List'))
  await expect.element(indicator).toHaveAttribute('data-activation-direction', 'down')
  rerender(<Field disabled />)
  await userEvent.click(item('Board'), { force: true })
  await expect.element(group).toHaveAttribute('data-disabled')
  await expect.element(item('List')).toBeChecked()
})
