import { beforeEach, expect, test } from 'vitest'
import type { ReactNode } from 'react'
import { ButtonRoot } from '#kit/controls/button/button-root.tsx'
import { CollapsibleRoot, CollapsibleTrigger } from '#kit/overlays/collapsible/collapsible-parts.ts'
import { DialogContent, DialogRoot } from '#kit/overlays/dialog/dialog-parts.tsx'
import { TooltipContent, TooltipRoot, TooltipTrigger } from '#kit/overlays/tooltip/tooltip-parts.tsx'
import { InputRoot } from '#kit/text-entry/text-roots.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { startAgentLayer } from '../components/agent-layer.ts'
import { agentRegistry, offPageRecords } from '../components/registry.ts'
import { Menu, Section, Select, Tabs } from '../components/testing/kit-page.tsx'
import { AgentPage, waitForFrames } from '../finding/agent-page.ts'
import { queryPage, type QueryInput } from './query-page.ts'
import { takeSnapshot } from './take-snapshot.ts'

beforeEach(() => {
  startAgentLayer()
  for (const { ref } of offPageRecords()) agentRegistry.offPage.drop(ref)
})

const labelled = (count: number, prefix = 'Item') => Array.from({ length: count }, (_, index) => `${prefix} ${index}`)
const buttons = (count: number) => labelled(count, 'Button').map(label => <ButtonRoot key={label}>{label}</ButtonRoot>)

async function query(page: ReactNode, input: QueryInput) {
  render(page)
  await waitForFrames()
  return queryPage(new AgentPage({}), input)
}

test('a long page keeps what is open, and says what was left out and what is closed', async () => {
  render(
    <>
      {buttons(128)}
      {['First', 'Second'].map(label => (
        <CollapsibleRoot key={label} defaultOpen>
          <CollapsibleTrigger>{label}</CollapsibleTrigger>
        </CollapsibleRoot>
      ))}
      <Tabs panels={{ General: '', Billing: '', Team: '' }} />
      <Section label="More" />
    </>,
  )
  await waitForFrames()
  const records = takeSnapshot(new AgentPage({}))
  expect(records.slice(96).map(({ label, ref }) => label ?? ref)).toEqual([
    'Button 96',
    'Button 97',
    'First',
    'Second',
    'more',
    'closed',
  ])
  expect(records.at(-2)).toEqual({ ref: 'more', component: 'more', more: 32, use: 'query', actions: [] })
  expect(records.at(-1)).toMatchObject({ closed: ['Billing', 'Team', 'More'] })
})

test('on a long page, the fields of an open dialog come before what that covers', async () => {
  render(
    <>
      {buttons(128)}
      <DialogRoot defaultOpen>
        <DialogContent aria-label="Details">
          <InputRoot aria-label="Name" />
        </DialogContent>
      </DialogRoot>
    </>,
  )
  await waitForFrames()
  const labels = takeSnapshot(new AgentPage({})).map(({ label, ref }) => label ?? ref)
  expect(labels.slice(-4)).toEqual(['Button 97', 'Details', 'Name', 'more'])
})

test('a button stands for its tooltip, and a section tells apart what has the same name', async () => {
  render(
    <>
      <TooltipRoot>
        <TooltipTrigger render={<ButtonRoot />}>Save</TooltipTrigger>
        <TooltipContent>Save now</TooltipContent>
      </TooltipRoot>
      {['Work', 'Home'].map(name => (
        <fieldset key={name} aria-label={name}>
          <InputRoot aria-label="Street" />
        </fieldset>
      ))}
    </>,
  )
  await waitForFrames()
  const names = takeSnapshot(new AgentPage({})).map(({ component, label, section }) => [component, label, section])
  expect(names).toEqual([
    ['button', 'Save', undefined],
    ['input', 'Street', 'Work'],
    ['input', 'Street', 'Home'],
  ])
})

test.each<readonly [QueryInput, string]>([
  [{}, 'query takes text, within, kind or closed. snapshot lists what is on the page.'],
  [
    { text: 'x', from: 1 },
    'from goes with within and counts the items to skip, like { "within": "Country", "from": 50 }.',
  ],
  [{ within: 'Nothing' }, 'No component "Nothing" on the page. Its labels: none.'],
])('%j is answered with an error', async (input, error) => {
  expect(await query('', input)).toEqual({ error })
})

test('the items of a long list are read fifty at a time', async () => {
  const result = await query(<Select label="Country" items={labelled(120)} />, { within: 'Country', from: 50 })
  expect(result).toMatchObject([{ more: 20 }])
  expect(result).toHaveProperty('0.items.length', 50)
  expect(result).toHaveProperty('0.items.0.label', 'Item 50')
})

test('text finds whole words of labels and rows, and any part of an item', async () => {
  const page = (
    <>
      <InputRoot aria-label="January report" />
      <InputRoot aria-label="Januaries" />
      <Select label="Month" items={['January', 'May']} />
      <ul>
        <li>
          Bob, born in January <Menu label="Options" items={{}} />
        </li>
      </ul>
    </>
  )
  const labels = (result: Awaited<ReturnType<typeof query>>) =>
    Array.isArray(result) ? result.map(({ label, items }) => [label, items?.length]) : result
  expect(labels(await query(page, { text: 'january' }))).toEqual([
    ['January report', undefined],
    ['Month', 1],
    ['Options', undefined],
  ])
})

test('what is closed is read too, of a table only the first rows', async () => {
  const table = (
    <ul>
      {labelled(10, 'Person').map(name => (
        <li key={name}>
          {name} <Menu label="Options" items={{}} />
        </li>
      ))}
    </ul>
  )
  const result = await query(<Tabs panels={{ General: '', Team: table }} />, { closed: true })
  const records = Array.isArray(result) ? result : []
  expect(records.map(({ row, section, more }) => row ?? more ?? section)).toEqual([
    undefined,
    'Person 0',
    'Person 1',
    'Person 2',
    7,
  ])
  expect(records[1]).toMatchObject({ label: 'Options', offPage: true, section: 'Team' })
})
