import '#design/sheets.css'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import type { Trigger } from '#modules/trigger/data.ts'
import { FakeModules } from '#src/backend/modules/testing/fake-modules.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { ScheduledTaskForm } from './scheduled-task-form.tsx'
import * as taskExamples from './scheduled-tasks.examples.tsx'
import { webhookTokenHash } from './webhook-token.ts'

const { backendWith, ProjectTasks, tasks } = taskExamples
const choose = async (field: string, option: string) => {
  await userEvent.click(page.getByRole('combobox', { name: field }))
  await userEvent.click(page.getByRole('option', { name: option }))
}

test('everybody can use it in each of its states', () => checkExamples({ examples: taskExamples.examples }))

test('a new webhook sends only the digest of its token, and opens once it is made', async () => {
  const backend = backendWith([])
  const [, hook] = tasks
  backend.answers['trigger.create'] = () => {
    backend.answers['trigger.listForPlace'] = () => [hook]
    return hook
  }
  render(<ProjectTasks backend={backend} />)
  await userEvent.click(page.getByRole('button', { name: 'New task' }).first())
  await userEvent.fill(page.getByLabelText('Name'), ' Deployed ')
  await userEvent.fill(page.getByLabelText('What to do'), 'Look at it')
  await choose('Trigger', 'HTTP webhook')
  const field = page.getByLabelText(/^Webhook bearer token/).element()
  const token = field instanceof HTMLInputElement ? field.value : ''
  expect(token).toMatch(/^[\da-f]{48}$/)
  await userEvent.click(page.getByRole('button', { name: 'Make task' }))
  await expect.element(page.getByText('History')).toBeVisible()
  const key = await webhookTokenHash(token)
  expect(key).toHaveLength(128)
  expect(backend.inputs()).toContainEqual(
    expect.objectContaining({ name: 'Deployed', kind: 'webhook', source: { kind: 'webhook', key } }),
  )
})

test('what was begun for a new task is there when the form is opened again, until the task is made', async () => {
  const backend = backendWith([])
  backend.answers['trigger.create'] = () => tasks[0]
  render(<ProjectTasks backend={backend} />)
  const name = page.getByLabelText('Name')
  const openForm = () => userEvent.click(page.getByRole('button', { name: 'New task' }).first())
  await openForm()
  await expect.element(name).toHaveFocus()
  await userEvent.keyboard('Recap')
  await userEvent.fill(page.getByLabelText('What to do'), 'Sum it up')
  await userEvent.keyboard('{Escape}')
  await openForm()
  await expect.element(name).toHaveValue('Recap')
  await userEvent.click(page.getByRole('button', { name: 'Make task' }))
  await expect.element(name).not.toBeInTheDocument()
  await openForm()
  await expect.element(name).toHaveValue('')
})

test('a line without a next time is refused in the form; without another token, a webhook keeps its own', async () => {
  const backend = backendWith(tasks)
  const change = vi.fn((input: Record<string, unknown>) => {
    if (input['repeat']) throw Object.assign(new Error('No'), { code: 'BAD_REPEAT' })
    return tasks[1]
  })
  backend.answers['trigger.change'] = change
  render(<ProjectTasks backend={backend} />)
  const edit = async (name: string) => {
    await userEvent.click(page.getByRole('button', { name: `More for ${name}` }))
    await userEvent.click(page.getByRole('menuitem', { name: 'Edit' }))
    await userEvent.click(page.getByRole('button', { name: 'Save' }))
  }
  await edit('Deployed')
  await vi.waitFor(() => expect(change).toHaveBeenCalledOnce())
  expect(change.mock.calls[0]?.[0]).not.toHaveProperty('source')
  await edit('Morning recap')
  await expect.element(page.getByRole('alert')).toHaveTextContent('That schedule has no next time.')
})

test('saving a new name takes back nothing that a colleague saved meanwhile', async () => {
  const backend = backendWith(tasks)
  backend.answers['trigger.change'] = () => tasks[0]
  const form = (task: Trigger | undefined) => (
    <FakeModules backend={backend}>
      <ScheduledTaskForm placeId="p1" task={task} onClose={() => {}} />
    </FakeModules>
  )
  const [recap] = tasks
  const { rerender } = render(form(recap))
  await userEvent.fill(page.getByLabelText('Name'), 'Recap (daily)')
  const repeat = { every: 'day', time: '07:30', timeZone: 'Europe/Paris' } as const
  const theirs = recap && { ...recap, what: 'Never name customers.', repeat }
  backend.answers['trigger.get'] = () => theirs
  rerender(form(theirs))
  await userEvent.click(page.getByRole('button', { name: 'Save' }))
  const sent = { name: 'Recap (daily)', what: 'Never name customers.', repeat }
  await expect.poll(backend.inputs).toContainEqual(expect.objectContaining(sent))
})

test('a task whose runs lie too far back isn’t said to have never run', async () => {
  const backend = backendWith(tasks)
  const others = Array.from({ length: 200 }, (_, index) => ({ ...taskExamples.firing, id: `f${index}` }))
  backend.answers['trigger.listFirings'] = () => others
  render(<ProjectTasks backend={backend} />)
  await userEvent.click(page.getByRole('button', { name: 'Open Morning recap' }))
  await expect.element(page.getByText('It hasn’t run lately.')).toBeVisible()
})
