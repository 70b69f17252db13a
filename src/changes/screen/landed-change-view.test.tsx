import '#design/sheets.css'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import type { Change } from '#modules/change/data.ts'
import { render } from '#src/lib/testing/render.tsx'
import { changeChecks, toLandedRecord } from '../record/landed-record.ts'
import type { TrunkChange } from '../record/use-server-trunk.ts'
import { aChange } from '../testing/a-change.ts'
import { classifyChanges, selectedChange } from './classify-changes.ts'
import { LandedChangeView } from './landed-change-view.tsx'

const region = () => page.getByRole('region', { name: 'Guided change content' }).element()

function show(change: Partial<Change>) {
  const landed = aChange(change)
  render(
    <div style={{ height: 500, width: 1000 }}>
      <LandedChangeView
        record={toLandedRecord(landed)}
        validations={changeChecks(landed)}
        authorName={id => id}
        onRevert={() => {}}
      />
    </div>,
  )
}

const longFile = (path: string, lines: number) => {
  const patch = `@@ -1 +1 @@\n${Array.from({ length: lines }, (_, line) => `+${path} ${line}`).join('\n')}`
  return { path, additions: lines, deletions: 0, patch }
}

test.each<[Partial<Change>, string, string]>([
  [{ state: 'verified' }, 'Checks · 1/1', 'Verified on main'],
  [{ state: 'attention' }, 'Checks · 0/1', 'Check failed on main'],
  [{ state: 'landed' }, 'Checks', 'Landed on main'],
  [{ state: 'reverted' }, 'Checks', 'Reverted on main'],
])('%o', async (change, tab, words) => {
  show(change)
  await expect.element(page.getByRole('tab', { name: tab, exact: true })).toBeVisible()
  await expect.element(page.getByText(words).first()).toBeVisible()
  expect(page.getByRole('button', { name: 'Revert' }).elements()).toHaveLength(change.state === 'reverted' ? 0 : 1)
})

test('a mention leads to its file, and a file can be put away', async () => {
  const files = [longFile('src/a.ts', 60), longFile('src/b.ts', 60)]
  show({ summary: '## Queue\nIt waits in `b.ts`.', files })
  await userEvent.click(page.getByRole('button', { name: 'b.ts', exact: true }))
  const block = page.getByRole('heading', { name: 'src/b.ts' }).element().closest('[data-guide-file]')
  await expect.poll(() => document.activeElement).toBe(block)
  const distance = () => (block?.getBoundingClientRect().top ?? 0) - region().getBoundingClientRect().top
  await expect.poll(() => Math.abs(distance())).toBeLessThan(4)
  await expect.element(page.getByRole('button', { name: /^b\.ts\s*src/ })).toHaveAttribute('aria-current', 'true')
  const line = page.getByText(/src\/b\.ts 3$/)
  await expect.element(line).toBeInTheDocument()
  await userEvent.click(page.getByRole('button', { name: 'Collapse src/b.ts' }))
  await expect.element(line).not.toBeInTheDocument()
})

test('a huge change opens with its first lines, and draws what is scrolled to', async () => {
  const files = Array.from({ length: 200 }, (_, index) => longFile(`src/f${index}.ts`, 100))
  show({ files })
  expect(region().querySelectorAll('[data-kind]').length).toBeLessThan(500)
  region().scrollTop = region().scrollHeight
  await expect.element(page.getByText(/f199\.ts 99$/)).toBeInTheDocument()
})

test('each tab stays where it was read, and begins at its top', async () => {
  const summary = Array.from({ length: 60 }, (_, line) => `Paragraph ${line}.`).join('\n')
  show({ summary, files: Array.from({ length: 20 }, (_, index) => longFile(`src/f${index}.ts`, 100)) })
  const open = (name: string) => userEvent.click(page.getByRole('tab', { name }))
  await userEvent.click(page.getByRole('button', { name: /^f12\.ts/ }))
  const read = region().scrollTop
  expect(read).toBeGreaterThan(10_000)
  await open('Overview')
  await expect.poll(() => region().scrollTop).toBe(0)
  await open('Guide')
  await expect.poll(() => region().scrollTop).toBe(read)
})

test('the newest change that most needs a look is selected, unless another is wanted', () => {
  const item = (id: string, state: Change['state']): TrunkChange => {
    const change = aChange({ id, state })
    return { change, record: toLandedRecord(change), projectName: 'App' }
  }
  const classes = classifyChanges([item('v', 'verified'), item('r', 'reverted'), item('a', 'attention')])
  expect(['v', 'gone', undefined].map(wanted => selectedChange(classes, wanted)?.record.id)).toEqual(['v', 'a', 'a'])
  const calm = classifyChanges([item('v', 'verified'), item('r', 'reverted')])
  expect(selectedChange(calm, undefined)?.record.id).toBe('r')
})
