import '#design/sheets.css'
import { expect, test } from 'vitest'
import { render } from '#src/lib/testing/render.tsx'
import { Label } from './label.tsx'

test('the label of a disabled field is weaker', () => {
  const { host } = render(
    <>
      <div data-slot="field">
        <Label>Name</Label>
      </div>
      <div data-slot="field" data-disabled="">
        <Label>Name</Label>
      </div>
    </>,
  )
  const alphas = Array.from(
    host.querySelectorAll('label'),
    label => / \/ (.*)\)/.exec(getComputedStyle(label).color)?.[1],
  )
  expect(alphas).toEqual([undefined, '0.5'])
})
