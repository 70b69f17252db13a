import '#design/sheets.css'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import type { ProjectTemplate } from '#modules/project/data.ts'
import { FakeModules } from '#src/backend/modules/testing/fake-modules.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { fakeBackend, lateAnswer } from '#src/records/testing/fake-backend.ts'
import { withFiles, noContext } from './new-project-context.tsx'
import { NewProject, type NewProjectRequest } from './new-project.tsx'
import { projectExportFileName } from './project-export.ts'
import { templateSetupText } from './template-summary.ts'

const at = '2026-05-03T08:00:00.000Z'
const template: ProjectTemplate = {
  id: 'tpl',
  scopeId: 'server:s1',
  name: 'Release',
  description: 'How we release',
  setup: { instructions: [], triggers: [], environments: [], models: [{ step: 'write', model: 'a/b' }] },
  createdBy: 'u1',
  createdAt: at,
  updatedAt: at,
}
const servers = [
  { id: 's1', name: 'Tidepool' },
  { id: 's2', name: 'Harbour' },
] as const

function show(onSubmit: (request: NewProjectRequest) => Promise<void>, onClose = () => {}) {
  const backend = fakeBackend({
    'project.listTemplates': ({ scopeId }) => (scopeId === 'server:s1' ? [template] : []),
  })
  const dialog = <NewProject servers={[...servers]} viewerId="u1" onSubmit={onSubmit} onClose={onClose} />
  return <FakeModules backend={backend}>{dialog}</FakeModules>
}

test('everybody can use it', () => {
  const backend = fakeBackend({ 'project.listTemplates': () => [] })
  const dialog = <NewProject servers={[servers[1]]} viewerId="u1" onSubmit={async () => {}} onClose={() => {}} />
  return checkExamples({
    examples: {},
    coveringExamples: { dialog: <FakeModules backend={backend}>{dialog}</FakeModules> },
  })
})

test('a project is made once, with what was typed; a failure leaves everything as it was', async () => {
  const { answer, reject } = lateAnswer()
  const submit = vi.fn<(request: NewProjectRequest) => Promise<void>>(async () => {
    await answer()
  })
  const onClose = vi.fn()
  render(show(submit, onClose))
  const create = page.getByRole('button', { name: 'Create project' })
  await userEvent.fill(page.getByLabelText('Project name'), '   ')
  await expect.element(create).toBeDisabled()
  await userEvent.fill(page.getByLabelText('Project name'), ' Maps ')
  await userEvent.keyboard('{Enter}{Enter}')
  await expect.element(page.getByText('Creating…')).toBeVisible()
  expect(submit.mock.calls).toEqual([[{ serverId: 's1', name: 'Maps', goal: '', repositories: [], files: [] }]])
  reject(new Error('No room left'))
  await expect.element(page.getByRole('alert')).toHaveTextContent('No room left')
  submit.mockResolvedValue()
  await userEvent.click(create)
  await vi.waitFor(() => expect(onClose).toHaveBeenCalledOnce())
})

test('another server without templates starts fresh', async () => {
  const submit = vi.fn<(request: NewProjectRequest) => Promise<void>>(async () => {})
  render(show(submit))
  await userEvent.click(page.getByRole('tab', { name: 'From template' }))
  await expect.element(page.getByText('How we release · 1 model')).toBeVisible()
  await userEvent.click(page.getByRole('combobox', { name: 'Server' }))
  await userEvent.click(page.getByRole('option', { name: 'Harbour' }))
  await userEvent.fill(page.getByLabelText('Project name'), 'Maps')
  await userEvent.keyboard('{Enter}')
  await vi.waitFor(() => expect(submit).toHaveBeenCalledOnce())
  expect(submit.mock.calls[0]?.[0]).not.toHaveProperty('templateId')
})

test('files over the limit are named, and not taken', () => {
  const file = (name: string, size: number) => Object.defineProperty(new File([], name), 'size', { value: size })
  const { files, rejected } = withFiles(noContext, [file('a', 26_214_400), file('b', 26_214_401)])
  expect(files.map(({ name }) => name)).toEqual(['a'])
  expect(rejected).toEqual(['b is over 25 MB, so it can’t be added.'])
})

test.each([
  [' Launch Site!! 2 ', 'launch-site-2-export.json'],
  ['---', 'project-export.json'],
  ['Été', 't-export.json'],
])('a project named "%s" is exported as %s', (name, file) => expect(projectExportFileName(name)).toBe(file))

test('a template without a setup says so', () => {
  const setup = { instructions: [], triggers: [], environments: [], models: [] }
  expect(templateSetupText({ setup })).toBe('Blank setup')
})
