import { beforeEach, expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { centerOf, mouse } from '#kit/behaviours/testing/pointer.ts'
import { withSource } from '#kit/core/state/change-source.ts'
import { componentElement, watchChanges } from '#kit/core/state/watch-changes.ts'
import { InputRoot } from '#kit/text-entry/text-roots.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { startAgentLayer } from './agent-layer.ts'
import { functionOf } from './component-interface.ts'
import { listShown } from './list-shown.ts'
import { Slider } from './testing/kit-page.tsx'

beforeEach(startAgentLayer)

test('a drag is one change, of which those who watch live hear each step', async () => {
  const { host } = render(<Slider label="Volume" defaultValue={10} />)
  const steps: unknown[] = []
  const changes: unknown[] = []
  const stops = [
    watchChanges(({ value }) => steps.push(value), { live: true }),
    watchChanges(({ label, previous, value, source }) => changes.push([label, previous, value, source])),
  ]
  const [x, y] = centerOf(host.querySelector('[data-slot="slider-thumb"]') as Element)
  await mouse.down([x, y])
  for (const step of [20, 40, 60]) {
    await mouse.drag([x + step, y])
    await expect.poll(() => steps).toContain(10 + step / 2)
  }
  expect(changes).toEqual([])
  await mouse.up([x + 60, y])
  await expect.poll(() => changes).toEqual([['Volume', 10, 40, 'mouse']])
  stops.forEach(stop => stop())
})

test('an agent’s change is told at once, by the names of the component, but no private value', async () => {
  const { host } = render(
    <ul>
      <li>
        Work <InputRoot aria-label="Address" />
      </li>
      <li>
        <InputRoot aria-label="Password" type="password" />
      </li>
    </ul>,
  )
  const changes: unknown[] = []
  const stop = watchChanges(change => changes.push(change), { within: host })
  const [address, password] = listShown()
  if (!address || !password) throw new Error('The page is empty.')
  withSource('agent', () => functionOf(address.instance, 'setValue')?.('Main street'))
  await userEvent.fill(host.querySelector('[type="password"]') as HTMLElement, 'hunter2')
  stop()
  const about = ({ entry }: typeof address) => ({ ref: entry.ref, component: 'input', id: entry.id, key: 'value' })
  expect(changes).toEqual([
    {
      ...about(address),
      value: 'Main street',
      previous: '',
      reason: 'imperative',
      source: 'agent',
      label: 'Address',
      row: 'Work',
    },
    {
      ...about(password),
      value: '[redacted]',
      previous: '[redacted]',
      reason: 'input-change',
      source: 'virtual',
      label: 'Password',
    },
  ])
  expect(componentElement(address.entry.ref)).toBe(host.querySelector('input'))
})
