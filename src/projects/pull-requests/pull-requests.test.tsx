import '#design/sheets.css'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { lateAnswer } from '#src/records/testing/fake-backend.ts'
import { pullRequestChip, pullRequestLine, pullRequestSummary } from './pull-request-look.ts'
import { PullRequestButtons } from './pull-request-parts.tsx'
import { backendWith, examples, ProjectPulls, pull } from './pull-requests.examples.tsx'

test('everybody can use them in each of their states', () => checkExamples({ examples }))

test.each([
  [{ state: 'merged' }, '#12 merged', '', ''],
  [{ state: 'closed', conflicted: true }, '#12 closed without a merge', '', ''],
  [{ conflicted: true, checks: 'failed' }, '#12 open, merge conflicts', 'Merge conflicts', 'Merge conflicts'],
  [{ checks: 'unknown' }, '#12 open', '', ''],
  [{ checks: 'passed' }, '#12 open, checks passed', 'Checks passed', ''],
  [
    { checks: 'failed', failedChecks: ['lint', 'unit'] },
    '#12 open, checks failed (lint, unit)',
    'Checks failed: lint, unit',
    'Failing: lint, unit',
  ],
] as const)('with %j it is "%s", summed up "%s", listed "%s"', (change, label, note, line) => {
  const shown = { ...pull, ...change, failedChecks: [...('failedChecks' in change ? change.failedChecks : [])] }
  const after = (text: string) => text && ` · ${text}`
  expect(pullRequestChip(shown).label).toBe(label)
  expect(pullRequestSummary(shown)).toBe(`tidepool/app · fix-width -> main${after(note)}`)
  expect(pullRequestLine(shown)).toBe(`tidepool/app #12 · fix-width -> main${after(line)}`)
})

test('one action runs at a time', async () => {
  const backend = backendWith([pull, { ...pull, id: 'pr2', number: 13 }])
  const { answer, resolve } = lateAnswer()
  backend.answers['pullRequest.merge'] = answer
  render(<ProjectPulls backend={backend} />)
  await userEvent.click(page.getByRole('button', { name: 'Merge' }).first())
  await expect.element(page.getByRole('button', { name: 'Merging…' })).toBeDisabled()
  for (const button of page.getByRole('button', { name: 'Refresh' }).elements()) expect(button).toBeDisabled()
  resolve({ ...pull, state: 'merged' })
  await expect.element(page.getByRole('button', { name: 'Refresh' }).first()).toBeEnabled()
  expect(backend.inputs()).toContainEqual(expect.objectContaining({ id: 'pr1', headSha: 'abc' }))
})

test('commits that came since are merged only when somebody says so again', async () => {
  const run = vi.fn()
  const shown = (headSha: string) => (
    <PullRequestButtons pull={{ ...pull, headSha }} actions={{ canRun: true, running: undefined, run }} />
  )
  const { rerender } = render(shown('abc'))
  const merge = page.getByRole('button', { name: 'Merge' })
  rerender(shown('def'))
  ;(merge.element() as HTMLElement).click() // before anybody could read it
  expect(run).not.toHaveBeenCalled()
  await userEvent.click(merge)
  expect(run.mock.calls).toEqual([['merge', { ...pull, headSha: 'def' }]])
})
