import '#design/sheets.css'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from '#src/lib/testing/render.tsx'
import { Button } from '../button/button.tsx'
import { checkExamples } from '../testing/check-examples.tsx'
import * as approvalExamples from './approval.examples.tsx'
import { MwMessageOutcome } from './outcome.tsx'
import { MwMessageStep, MwMessageStepList, MwMessageStepProgress } from './plan.tsx'
import * as routeExamples from './route.examples.tsx'
import { MwMessageRoute, MwMessageRouteGroup } from './route.tsx'
import * as workLineExamples from './work-lines.examples.tsx'
import { MwMessageIdeaNote, MwMessageStepLine, MwMessageToolLine } from './work-lines.tsx'

test.each(Object.entries({ approvalExamples, routeExamples, workLineExamples }))('everybody can use the %s', (_, all) =>
  checkExamples(all),
)

test('a line can be opened only when there is something to see', () => {
  const { host } = render(
    <>
      <MwMessageToolLine name="read" status="running" open onOpenChange={() => {}} />
      <MwMessageToolLine name="read" detail="a.ts">
        Text
      </MwMessageToolLine>
      <MwMessageStepLine label="Step" status="failed" />
      <MwMessageIdeaNote label="Idea" active />
      <MwMessageIdeaNote label="Idea" />
      <MwMessageOutcome outcome="approved">Yes</MwMessageOutcome>
      <MwMessageOutcome outcome="declined" detail="Why">
        No
      </MwMessageOutcome>
    </>,
  )
  const lines = Array.from(host.children, line => ({
    role: line.getAttribute('role'),
    text: line.textContent?.replaceAll('\u00A0', ''),
    opens: line.querySelector('button') !== null,
  }))
  expect(lines).toEqual([
    { role: null, text: 'read, running', opens: false },
    { role: null, text: 'read a.ts, doneText', opens: true },
    { role: null, text: 'Step, with a failure', opens: true },
    { role: 'status', text: 'Idea', opens: false },
    { role: null, text: 'Idea', opens: false },
    { role: 'status', text: 'Yes', opens: false },
    { role: 'status', text: 'NoWhy', opens: true },
  ])
})

test('a press anywhere on a line opens it, except on a link in it', async () => {
  const onFile = vi.fn()
  render(
    <MwMessageToolLine
      name="read"
      detail={
        <Button variant="link" size="inline" onClick={onFile}>
          a.ts
        </Button>
      }
    >
      Text
    </MwMessageToolLine>,
  )
  const line = page.getByRole('button', { name: /^read a.ts/ })
  await userEvent.click(page.getByRole('button', { name: 'a.ts', exact: true }))
  expect(onFile).toHaveBeenCalledOnce()
  await expect.element(line).toHaveAttribute('aria-expanded', 'false')
  await userEvent.click(page.getByText('read'))
  await expect.element(page.getByText('Text')).toBeVisible()
  await userEvent.click(line)
  await expect.element(line).toHaveAttribute('aria-expanded', 'false')
})

test('a word selected by a double click can be pressed, and the press is the person’s', async () => {
  const sources: string[] = []
  render(
    <MwMessageToolLine name="read" onOpenChange={(_, { source }) => sources.push(source)}>
      Text
    </MwMessageToolLine>,
  )
  const line = page.getByRole('button', { name: /^read/ })
  await userEvent.dblClick(page.getByText('read'))
  expect(String(getSelection())).toBe('read')
  await expect.element(line).toHaveAttribute('aria-expanded', 'true')
  await userEvent.click(page.getByText('read'))
  await expect.element(line).toHaveAttribute('aria-expanded', 'false')
  expect(sources).toEqual(['mouse', 'mouse'])
})

test('a plan says how far each step is', () => {
  const { host } = render(
    <>
      <MwMessageStepProgress done={0} total={0} />
      <MwMessageStepList>
        <MwMessageStep state="done">a</MwMessageStep>
        <MwMessageStep state="active">b</MwMessageStep>
        <MwMessageStep state="queued">c</MwMessageStep>
        <MwMessageStep>d</MwMessageStep>
      </MwMessageStepList>
    </>,
  )
  expect(host.querySelector('[role="progressbar"]')?.getAttribute('aria-valuemax')).toBe('1')
  const steps = Array.from(host.querySelectorAll('li'), step => step.textContent)
  expect(steps).toEqual(['a, done', 'b, in progress', 'c, not started', 'd'])
})

test.each([
  { direction: 'to', joined: [true, true, false] },
  { direction: 'from', joined: [false, true, true] },
] as const)('a line joins the routes "$direction" threads, and ends with them', ({ direction, joined }) => {
  const { host } = render(
    <MwMessageRouteGroup>
      <MwMessageRoute direction={direction} title="a" data-own="">
        Text
      </MwMessageRoute>
      <MwMessageRoute direction={direction} title="b" data-own="" />
      <MwMessageRoute direction={direction} title="c" />
    </MwMessageRouteGroup>,
  )
  const marks = Array.from(host.querySelectorAll('[aria-hidden]:first-child'))
  const lines = marks.map(mark => getComputedStyle(mark, '::after').borderInlineStartStyle === 'solid')
  expect(lines).toEqual(joined)
  expect(host.querySelectorAll('[data-own]').length).toBe(1)
})
