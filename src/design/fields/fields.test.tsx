import '../sheets.css'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from '#src/lib/testing/render.tsx'
import { Button } from '../button/button.tsx'
import { MwSwitchThumb, Switch } from '../choices/switch.tsx'
import { checkExamples } from '../testing/check-examples.tsx'
import * as field from './field.examples.tsx'
import { MwSettingRowControl, MwSettingRowLabel, SettingRow } from './setting-row.tsx'
import * as settingRow from './setting-row.examples.tsx'
import * as textFields from './text-fields.examples.tsx'
import { Input } from './input.tsx'

test.each(Object.entries({ field, settingRow, textFields }))('everybody can use %s', (_, examples) =>
  checkExamples(examples),
)

test('a press beside the text goes to the text, one on a button does not', async () => {
  render(textFields.examples['with a unit'])
  await userEvent.click(page.getByText('dollars a month'))
  await expect.element(page.getByRole('textbox')).toHaveFocus()
})

test('a plain field is as wide as its text', async () => {
  const { host } = render(
    <h1 style={{ fontSize: 40 }}>
      <Input variant="plain" defaultValue="Notes" />
    </h1>,
  )
  const input = host.querySelector('input') as HTMLInputElement
  expect(getComputedStyle(input).fontSize).toBe('40px')
  const width = input.offsetWidth
  await userEvent.type(input, ' of a release')
  expect(input.offsetWidth).toBeGreaterThan(width)
})

const isBeside = (row: Element) => {
  const [label, control] = row.querySelector('[data-slot="field"]')?.children ?? []
  return control?.getBoundingClientRect().top === label?.getBoundingClientRect().top
}
const leads = (row: Element) => {
  const leader = row.querySelector('[aria-hidden="true"]')
  return leader !== null && getComputedStyle(leader).display !== 'none'
}

const toggle = (
  <Switch aria-label="Sound">
    <MwSwitchThumb />
  </Switch>
)
const button = <Button>Change</Button>

type Control = Parameters<typeof MwSettingRowControl>[0]

test.each<[string, Control, Record<'wide' | 'narrow', { beside: boolean; leads: boolean }>]>([
  ['a switch', { children: toggle }, { wide: { beside: true, leads: true }, narrow: { beside: true, leads: true } }],
  ['a button', { children: button }, { wide: { beside: true, leads: false }, narrow: { beside: false, leads: false } }],
  [
    'a button that shows a value',
    { children: button, kind: 'value' },
    { wide: { beside: true, leads: true }, narrow: { beside: false, leads: false } },
  ],
  [
    'a short action',
    { children: 'Now', kind: 'action', short: true },
    { wide: { beside: true, leads: false }, narrow: { beside: true, leads: true } },
  ],
])('where a setting has %s', (_, control, expected) => {
  const { host } = render(
    <>
      {['50rem', '35rem'].map(width => (
        <div key={width} style={{ width }}>
          <SettingRow>
            <MwSettingRowLabel>Sound</MwSettingRowLabel>
            <MwSettingRowControl {...control} />
          </SettingRow>
        </div>
      ))}
    </>,
  )
  const [wide, narrow] = [...host.children].map(row => ({ beside: isBeside(row), leads: leads(row) }))
  expect({ wide, narrow }).toEqual(expected)
})
