import { expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { SwitchRoot } from '#kit/controls/checkbox/checkbox-parts.tsx'
import { InputRoot } from '#kit/text-entry/text-roots.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { Select, Slider, Tabs } from '../components/testing/kit-page.tsx'
import { applyChanges } from './apply-changes.ts'
import { createAgent } from './create-agent.ts'
import { createHistory } from './history.ts'

const act = (ref: string, value: unknown, action = 'setValue') => ({ steps: [{ ref, action, args: [value] }] })

test('an agent’s doing can be undone, but not what the person did since', async () => {
  const { host } = render(
    <>
      <InputRoot aria-label="Name" defaultValue="Ada" />
      <InputRoot aria-label="Town" defaultValue="London" />
      <InputRoot aria-label="Pin" type="password" defaultValue="1234" />
    </>,
  )
  const agent = createAgent()
  const history = createHistory(agent)
  await agent.act(act('Name', 'Bob'))
  await agent.act(act('Town', 'Paris'))
  await agent.act(act('Town', 'Rome'))
  await agent.act(act('Pin', '0000'))
  const fields = Array.from(host.querySelectorAll('input'))
  const values = () => fields.map(({ value }) => value)
  await userEvent.fill(fields[0] as HTMLElement, 'Eve')
  const failed = await history.undoSource('agent')
  expect(values()).toEqual(['Eve', 'London', '0000'])
  expect(failed).toMatchObject([{ key: 'value', value: '[redacted]' }])
  expect(history.entries().map(({ label, reverted }) => [label, reverted])).toEqual([
    ['Name', true],
    ['Town', true],
    ['Town', true],
    ['Pin', false],
    ['Name', false],
  ])
  history.destroy()
})

test('steps back and forth; typing is one step, and a change after a step back drops what was ahead', async () => {
  const { host } = render(<InputRoot aria-label="Name" />)
  const field = host.querySelector('input') as HTMLInputElement
  const agent = createAgent()
  const history = createHistory(agent, { within: host })
  await userEvent.type(field, 'Ada')
  await userEvent.tab()
  await agent.act(act('Name', 'Bob'))
  await agent.act(act('Name', 'Eve'))
  expect(history.entries().map(({ value }) => value)).toEqual(['Ada', 'Bob', 'Eve'])
  expect(await history.seek(0)).toEqual([])
  expect(field.value).toBe('')
  await history.seek(3)
  expect(field.value).toBe('Eve')
  await history.seek(1)
  expect([field.value, history.position()]).toEqual(['Ada', 1])
  await agent.act(act('Name', 'Zoe'))
  expect(history.entries().map(({ value }) => value)).toEqual(['Ada', 'Zoe'])
  history.destroy()
})

test('several values are set at once, also on a closed tab, and taken back once', async () => {
  const { host } = render(
    <>
      <Slider label="Volume" defaultValue={10} />
      <Select label="Size" items={['S', 'M']} defaultValue="S" />
      <Tabs panels={{ General: '', Billing: <SwitchRoot aria-label="Auto renew" /> }} />
    </>,
  )
  const agent = createAgent()
  const { applied, revert } = await applyChanges(agent, [
    { ref: 'Volume', value: 40 },
    { ref: 'Nothing', value: 1 },
    { ref: 'Size', value: 'XL' },
    { ref: 'Auto renew', key: 'checked', value: true },
  ])
  expect(applied.map(({ key, before, value }) => [key, before, value])).toEqual([
    ['value', 10, 40],
    ['checked', false, true],
  ])
  const renew = () => host.querySelector('[role="switch"]')?.getAttribute('aria-checked')
  expect(renew()).toBe('true')
  expect(await revert()).toEqual([])
  expect(renew()).toBe('false')
  await agent.act(act('Volume', 50))
  expect(await revert()).toEqual([])
  expect(host.querySelector('input')?.value).toBe('50')
})
