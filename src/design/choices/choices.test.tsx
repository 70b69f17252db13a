import '../sheets.css'
import { Fragment } from 'react'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { SelectGroup } from '#kit/menus/select/select-parts.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { MwIcon } from '../icons/icon.tsx'
import { checkExamples } from '../testing/check-examples.tsx'
import * as checkbox from './checkbox.examples.tsx'
import { Checkbox, MwCheckboxIndicator } from './checkbox.tsx'
import * as segmentedControl from './segmented-control.examples.tsx'
import * as select from './select.examples.tsx'
import { MwSelectContent, MwSelectItem, MwSelectTrigger, Select } from './select.tsx'
import * as slider from './slider.examples.tsx'
import * as switchControl from './switch.examples.tsx'
import { Switch } from './switch.tsx'
import * as toggle from './toggle.examples.tsx'

test.each(Object.entries({ checkbox, segmentedControl, select, slider, switchControl, toggle }))(
  'everybody can use %s',
  (_, examples) => checkExamples(examples),
)

test('a select knows its options before it was ever open', async () => {
  render(
    <Select>
      <MwSelectTrigger aria-label="Fruit" />
      <MwSelectContent>
        <MwSelectItem value="a">Apple</MwSelectItem>
        <SelectGroup>
          <Fragment>
            <MwSelectItem value="p">
              <MwIcon name="check" /> Pear
            </MwSelectItem>
          </Fragment>
        </SelectGroup>
      </MwSelectContent>
    </Select>,
  )
  const trigger = page.getByRole('combobox', { name: 'Fruit' })
  await userEvent.tab()
  await userEvent.keyboard('p')
  await expect.element(trigger).toHaveTextContent('Pear')
  await expect.element(trigger).toHaveAttribute('aria-expanded', 'false')
})

test('a switch moves when it is pressed, and goes back when that wasn’t done', async () => {
  const answer = Promise.withResolvers<boolean>()
  render(<Switch aria-label="Sound" checked={false} onCheckedChange={() => answer.promise} />)
  const sound = page.getByRole('switch')
  await userEvent.click(sound)
  await expect.element(sound).toBeChecked()
  answer.resolve(false)
  await expect.element(sound).not.toBeChecked()
})

test('a check mark draws itself, and a ring runs out from the box', async () => {
  const { host } = render(
    <Checkbox aria-label="Sound">
      <MwCheckboxIndicator />
    </Checkbox>,
  )
  const moved: string[] = []
  host.addEventListener('transitionrun', ({ target, pseudoElement, propertyName }) => {
    moved.push(`${(target as Element).localName}${pseudoElement} ${propertyName}`)
  })
  await userEvent.click(page.getByRole('checkbox'))
  await expect
    .poll(() => moved)
    .toEqual(expect.arrayContaining(['path stroke-dashoffset', 'button::before box-shadow']))
})

test('the indicator of a segmented control slides only from one item to another', async () => {
  const { host } = render(segmentedControl.examples.medium)
  const moved: (EventTarget | null)[] = []
  host.addEventListener('transitionrun', ({ target }) => moved.push(target))
  const indicator = host.querySelector<HTMLElement>('[data-slot="segmented-control-indicator"]') ?? host
  await expect.element(indicator).toHaveAttribute('data-visible')
  await userEvent.hover(page.getByRole('radio', { name: 'Members' }))
  expect(moved).not.toContain(indicator)
  await userEvent.click(page.getByRole('radio', { name: 'Members' }))
  await expect.poll(() => moved).toContain(indicator)
})
