import type { ComponentProps } from 'react'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from '#src/lib/testing/render.tsx'
import { MeterLabel, MeterRoot, MeterValue, ProgressIndicator, ProgressRoot, ProgressValue } from './progress-parts.tsx'

type Shown = readonly [now: string | null, text: string | null, width: string, status: string]

test.each<[string, ComponentProps<typeof ProgressRoot>, Shown]>([
  ['nothing known', {}, [null, null, '', 'indeterminate']],
  ['half', { value: 50 }, ['50', '50%', '50%', 'progressing']],
  ['too much', { value: 150 }, ['100', '100%', '100%', 'complete']],
  ['no number', { value: NaN }, ['0', '0%', '0%', 'progressing']],
  ['no range', { value: 10, min: 10, max: 5 }, ['10', '100%', '100%', 'complete']],
  ['a third', { value: 1, max: 3, format: { style: 'unit', unit: 'day' } }, ['1', '1 day', '33.3333%', 'progressing']],
])('progress with %s', (_, props, [now, text, width, status]) => {
  const { host } = render(
    <ProgressRoot locale="en-US" aria-label="Upload" {...props}>
      <ProgressIndicator />
      <ProgressValue />
    </ProgressRoot>,
  )
  const root = page.getByRole('progressbar', { name: 'Upload' }).element() as HTMLElement
  const [indicator, value] = root.children
  expect([root.getAttribute('aria-valuenow'), root.getAttribute('aria-valuetext')]).toEqual([now, text])
  expect(root.style.getPropertyValue('--progress-value')).toBe(width)
  expect((indicator as HTMLElement).style.width).toBe(width)
  expect(value?.textContent).toBe(text ?? '')
  expect(host.querySelectorAll(`[data-${status}]`)).toHaveLength(3)
})

test('a meter is named by its label and speaks the language of the page', async () => {
  const Meter = ({ label }: { readonly label?: string }) => (
    <div lang="de">
      <MeterRoot value={0.5} max={1} getValueLabel={(_, { formatted, max }) => `${formatted} von ${max} GB`}>
        {label && <MeterLabel>{label}</MeterLabel>}
        <MeterValue data-testid="value" />
      </MeterRoot>
    </div>
  )
  const { rerender } = render(<Meter label="Speicher" />)
  const meter = page.getByRole('meter')
  await expect.element(meter).toHaveAccessibleName('Speicher')
  await expect.element(page.getByTestId('value')).toHaveTextContent('50 %')
  await expect.element(meter).toHaveAttribute('aria-valuetext', '50\u00a0% von 1 GB')
  rerender(<Meter />)
  await expect.element(meter).not.toHaveAttribute('aria-labelledby')
})
