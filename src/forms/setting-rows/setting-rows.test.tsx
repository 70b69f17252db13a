import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { render } from '#src/lib/testing/render.tsx'
import * as settingRowsExamples from './setting-rows.examples.tsx'
import { SettingsGroup } from './settings-group.tsx'
import { SettingsImageRow } from './settings-image-row.tsx'
import {
  SettingsActionRow,
  SettingsChoiceRow,
  SettingsShortcutRow,
  SettingsSliderRow,
  SettingsSwitchRow,
  SettingsTextField,
} from './settings-rows.tsx'

test('everybody can use them', () => checkExamples(settingRowsExamples))

const Nothing = () => null

test('a row without content leaves no line, and the one that a link leads to lights up', () => {
  const { host } = render(
    <SettingsGroup title="Voice">
      <Nothing />
      {false}
      <>
        <p>One</p>
        <Nothing />
        <p data-landed="">Two</p>
      </>
    </SettingsGroup>,
  )
  const rows = Array.from(host.querySelectorAll('p'), row => row.parentElement ?? row)
  expect(rows.map(row => getComputedStyle(row).borderTopWidth)).toEqual(['0px', '1px'])
  expect(rows.map(row => row.getAnimations().length)).toEqual([0, 1])
  const heights = Array.from(rows[0]?.parentElement?.children ?? [], row => row.getBoundingClientRect().height > 0)
  expect(heights).toEqual([false, true, false, true])
})

test('only labels of what they name act', async () => {
  const [act, choose, check] = [vi.fn(), vi.fn(), vi.fn()]
  const options = [
    { value: 'a', label: 'First' },
    { value: 'b', label: 'Second' },
  ]
  render(
    <>
      <SettingsActionRow id="links" label="Links" action="Revoke" destructive onClick={act} />
      <SettingsChoiceRow id="mode" label="Mode" value="b" options={options} onValueChange={choose} />
      <SettingsSwitchRow label="Noise" checked={false} onCheckedChange={check} />
      <SettingsShortcutRow id="key" label="Key" keys={[]} />
    </>,
  )
  for (const label of ['Links', 'Mode', 'Noise']) await page.getByText(label, { exact: true }).click()
  expect([act, choose, check].map(({ mock }) => mock.calls)).toEqual([[], [], [[true]]])
  await page.getByText('First').click()
  expect(choose.mock.calls).toEqual([['a']])
  await page.getByText('Key', { exact: true }).click()
  await expect.element(page.getByRole('button', { name: 'Key' })).toHaveTextContent('Press keys…')
})

test('a text is saved when it is left, and a number when it is let go', async () => {
  const [save, commit] = [vi.fn(async () => true), vi.fn()]
  render(
    <>
      <SettingsTextField id="name" label="Name" value="Tidepool" place="test-left" onSave={save} />
      <SettingsSliderRow
        id="volume"
        label="Volume"
        value={50}
        min={0}
        max={100}
        step={5}
        format={String}
        onCommit={commit}
      />
    </>,
  )
  const name = page.getByRole('textbox', { name: 'Name' })
  await name.fill(' Tidepool ')
  await userEvent.keyboard('{Enter}')
  expect(save).not.toHaveBeenCalled()
  await name.fill('  ')
  await userEvent.keyboard('{Enter}')
  expect(save.mock.calls).toEqual([['']])

  const thumb = page.getByRole('slider', { name: 'Volume' }).element()
  if (thumb instanceof HTMLElement) thumb.focus()
  await userEvent.keyboard('{ArrowRight}')
  await expect.element(page.getByText('55')).toBeVisible()
  await expect.poll(() => commit.mock.calls).toEqual([[55]])
})

test('a text that couldn’t be saved says so, also when its page is opened again', async () => {
  const save = vi.fn(async () => false)
  const field = <SettingsTextField id="name" label="Name" value="Tidepool" place="test-refused" onSave={save} />
  const { rerender } = render(field)
  const name = page.getByRole('textbox', { name: 'Name' })
  await name.fill('Reef')
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByText('This isn’t saved yet.')).toBeVisible()
  rerender(<p>Elsewhere</p>)
  rerender(field)
  await expect.element(name).toHaveValue('Reef')
  await expect.element(page.getByText('This isn’t saved yet.')).toBeVisible()
})

const picture = (color: string) =>
  `data:image/svg+xml,${encodeURIComponent(`<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 1 1"><path fill="${color}" d="M0 0h1v1H0"/></svg>`)}`

test('a picked picture shows at once, and goes when the saved one is there or saving failed', async () => {
  const answers = [Promise.withResolvers<boolean>(), Promise.withResolvers<boolean>()]
  const [failing, saving] = answers
  const icon = (url: string) => (
    <SettingsImageRow label="Icon" url={url} onPick={() => answers.shift()?.promise} onRemove={() => {}} />
  )
  const { host, rerender } = render(icon(picture('red')))
  const shown = () => host.querySelector('img')?.src
  const input = host.querySelector('input') ?? host
  const file = new File([decodeURIComponent(picture('blue').split(',')[1] ?? '')], 'a.svg', { type: 'image/svg+xml' })
  await userEvent.upload(input, file)
  await expect.poll(shown).toMatch(/^blob:/)
  failing?.resolve(false)
  await expect.poll(shown).toBe(picture('red'))

  await userEvent.upload(input, file)
  saving?.resolve(true)
  await expect.poll(shown).toMatch(/^blob:/)
  rerender(icon(picture('green')))
  await expect.poll(shown).toBe(picture('green'))
  rerender(icon('data:image/png,broken'))
  await expect.poll(shown).toBeUndefined()
})
