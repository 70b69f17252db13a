import '#design/sheets.css'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { StepList } from './step-list.tsx'
import type { Step } from './step.ts'
import * as stepsExamples from './steps.examples.tsx'
import { noticeOf } from './usage-notice.tsx'

test('everybody can use them in each of their states', () => checkExamples(stepsExamples))

const step = (text: string): Step => {
  const [tool, status = 'done'] = text.split(' ')
  return { tool, label: tool, status: status as Step['status'] }
}

test.each([
  ['', []],
  ['A', ['A']],
  ['A,B', ['2 steps']],
  ['A,B running', ['A', 'B']],
  ['A,B,C stopped', ['2 steps', 'C']],
  ['A error,B', ['2 steps, 1 failed']],
  ['A error,A error,A', ['A · passed on a third try']],
  ['A error,A error,A error,A error,A', ['A · passed after 5 tries']],
])('the steps “%s” are drawn as %j', (steps, lines) => {
  const { host } = render(<StepList steps={steps ? steps.split(',').map(step) : []} />)
  const drawn = Array.from(host.firstElementChild?.children ?? [], ({ textContent }) => textContent)
  expect(drawn).toEqual(lines.map(line => expect.stringMatching(new RegExp(`^\\s*${line}, `))))
})

test('a folded step tells of all its tries, the last lines first', async () => {
  const tries = [
    { ...step('A error'), output: 'No file' },
    { ...step('A'), output: '1\n2' },
  ]
  render(<StepList steps={tries} />)
  await userEvent.click(page.getByRole('button'))
  const output = page.getByText(/Try 2:/)
  await expect.element(output).toHaveTextContent('Try 2: 1 2')
  await userEvent.click(page.getByRole('button', { name: 'Show all 5 lines' }))
  await expect.element(output).toHaveTextContent('Try 1 failed: No file Try 2: 1 2')
})

test.each([
  [{}, undefined],
  [{ low: true, ai: true }, 'Your credits are running low.'],
  [
    { server: true, sandbox: true },
    "This server has used your plan's sandbox time for this month. Bots keep working during the beta.",
  ],
])('%j is told as “%s”', (used, text) => expect(noticeOf(used)?.[0]).toBe(text))
