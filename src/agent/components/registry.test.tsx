import { beforeEach, expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { InputRoot } from '#kit/text-entry/text-roots.tsx'
import { endSession } from '#src/lib/session-scope.ts'
import { render } from '#src/lib/testing/render.tsx'
import { startAgentLayer } from './agent-layer.ts'
import { listShown } from './list-shown.ts'
import { offPageRecords } from './registry.ts'
import { Menu, Section, Select } from './testing/kit-page.tsx'

beforeEach(startAgentLayer)

const refs = () => listShown().map(({ entry }) => [entry.label, entry.row, entry.ref])

test('a list that is rendered anew keeps its refs', async () => {
  const People = ({ round }: { readonly round: number }) => (
    <ul key={round}>
      {['Ada', 'Bob', 'Bob'].map((name, index) => (
        <li key={index}>
          {name} <Menu label="Options" items={{}} />
        </li>
      ))}
    </ul>
  )
  const { rerender } = render(<People round={1} />)
  const before = refs()
  expect(new Set(before.flat()).size).toBe(6)
  rerender(<People round={2} />)
  await expect.poll(refs).toEqual(before)
})

test('what a closed section held is remembered with its last value, and has its ref when it is back', async () => {
  const { host } = render(
    <>
      <Section label="More">
        <Select label="Size" items={['S', 'M']} defaultValue="M" />
        <InputRoot type="password" aria-label="Password" />
        <p data-agent-hidden="">
          <InputRoot aria-label="Hidden" />
        </p>
      </Section>
    </>,
  )
  const more = host.querySelector('button') as HTMLElement
  await userEvent.click(more)
  await expect.poll(() => refs().map(([label]) => label)).toEqual(['More', 'Size', 'Password'])
  const size = refs()[1]
  await userEvent.click(more)
  await expect.poll(() => refs()).toHaveLength(1)
  const ref = size?.[2]
  await expect
    .poll(offPageRecords)
    .toEqual([{ ref, component: 'select', offPage: true, actions: [], label: 'Size', value: 'M' }])
  await userEvent.click(more)
  await expect.poll(() => refs()[1]).toEqual(size)
  expect(offPageRecords()).toEqual([])
})

test('the next person’s agent hears nothing of what the one before wrote', async () => {
  const fields = (...labels: readonly string[]) =>
    labels.map(label => <InputRoot key={label} aria-label={label} defaultValue="48000" />)
  const { rerender } = render(fields('Salary', 'Bonus'))
  expect(refs()).toHaveLength(2)
  rerender(fields('Bonus'))
  await expect.poll(offPageRecords).toContainEqual(expect.objectContaining({ value: '48000' }))
  endSession()
  rerender([])
  await expect.poll(refs).toEqual([])
  expect(offPageRecords()).toEqual([])
})
