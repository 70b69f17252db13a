import '#design/sheets.css'
import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { RpcError } from '#frontend/live/rpc-error.ts'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { renderWith } from '#src/backend/modules/testing/render-with.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import { ModelEffortField } from './model-effort-field.tsx'
import * as settingsExamples from './model-settings.examples.tsx'
import { OwnModelKeySetting } from './own-model-key-setting.tsx'
import { ProjectModelSettings } from './project-model-settings.tsx'
import { type StepModel, useStepModel } from './use-step-model.ts'

test('everybody can use them in each of their states', () => checkExamples(settingsExamples))

test('a choice is saved at once; a refused one goes back', async () => {
  const onSave = vi.fn().mockResolvedValueOnce(undefined).mockRejectedValueOnce(new Error('Not here'))
  const options = [{ id: 'zeta/quick', name: 'Quick', provider: 'zeta' }]
  render(<ModelEffortField id="m" name="Threads model" options={options} value="zeta/gone" onSave={onSave} />)
  const select = page.getByRole('combobox', { name: 'Threads model' })
  await expect.element(select).toHaveTextContent('gone')
  const choose = async (name: string) => {
    await userEvent.click(select)
    await userEvent.click(page.getByRole('option', { name }))
  }
  await choose('Automatic')
  await expect.element(page.getByText('Saved')).toBeVisible()
  await choose('Quick')
  await expect.element(page.getByRole('alert')).toHaveTextContent('Not here')
  await expect.element(select).toHaveTextContent('Automatic')
  expect(onSave.mock.calls).toEqual([[null], ['zeta/quick']])
})

test('a choice stays marked as saved, until somebody else makes another one', async () => {
  const options = [{ id: 'zeta/quick', name: 'Quick', provider: 'zeta' }]
  const Page = () => {
    const [threads, setThreads] = useState<string | null>(null)
    const onSave = async (_: string, model: string | null) => setThreads(model)
    return (
      <>
        <ProjectModelSettings models={{ options, coordinator: null, threads, onSave }} />
        <button onClick={() => setThreads(null)}>Elsewhere</button>
      </>
    )
  }
  render(<Page />)
  const select = page.getByRole('combobox', { name: 'Threads model' })
  await userEvent.click(select)
  await userEvent.click(page.getByRole('option', { name: 'Quick' }))
  await expect.element(select).toHaveTextContent('Quick')
  await new Promise(resolve => setTimeout(resolve, 100))
  await expect.element(page.getByText('Saved')).toBeVisible()
  await userEvent.click(page.getByRole('button', { name: 'Elsewhere' }))
  await expect.element(select).toHaveTextContent('Automatic')
  expect(page.getByText('Saved').query()).toBeNull()
})

test('after a refusal it shows what somebody else has chosen meanwhile', async () => {
  const options = ['Quick', 'Slow'].map(name => ({ id: name, name, provider: 'zeta' }))
  const { promise, reject } = Promise.withResolvers<void>()
  const field = (value: string | null) => (
    <ModelEffortField id="model" name="Model" options={options} value={value} onSave={() => promise} />
  )
  const { rerender } = render(field(null))
  const select = page.getByRole('combobox', { name: 'Model' })
  await userEvent.click(select)
  await userEvent.click(page.getByRole('option', { name: 'Quick' }))
  rerender(field('Slow'))
  reject(new Error('No'))
  await expect.element(page.getByRole('alert')).toBeVisible()
  await expect.element(select).toHaveTextContent('Slow')
})

test('the effort of a step changes without its model, and only once that is known', async () => {
  const backend = fakeBackend({
    'model.list': () => [],
    'model.forPlace': () => ({
      rows: [{ step: 'write', model: 'zeta/quick', effort: 'low', provider: 'zeta', source: 'here', setAt: 'p1' }],
    }),
    'model.setStep': () => {
      throw new RpcError('NOT_ALLOWED', 'Not yours', 403)
    },
  })
  let step: StepModel | undefined
  function Screen() {
    step = useStepModel('p1', 'write')
    return null
  }
  renderWith(backend, <Screen />)
  await expect(step?.onSaveEffort('high')).rejects.toThrow('Still loading')
  await expect.poll(() => step?.effort).toBe('low')
  await expect(step?.onSaveEffort('high')).rejects.toThrow('Couldn’t save. Try again.')
  await expect(step?.onSave('zeta/slow')).rejects.toThrow()
  expect(backend.inputs().slice(-2)).toMatchObject([
    { model: 'zeta/quick', effort: 'high' },
    { model: 'zeta/slow', effort: 'low' },
  ])
})

test('an effort goes with the model that was chosen just before it', async () => {
  let row: object = { step: 'write', model: 'zeta/quick', provider: 'zeta', source: 'here', setAt: 'p1' }
  const backend = fakeBackend({
    'model.list': () => [],
    'model.forPlace': () => ({ rows: [row] }),
    'model.setStep': ({ model, effort }) => {
      row = { ...row, model, effort }
      return { ...row, placeId: 'p1', setBy: 'me', setAt: '2026-11-27T12:05:00.000Z' }
    },
  })
  let step: StepModel | undefined
  function Screen() {
    step = useStepModel('p1', 'write')
    return null
  }
  renderWith(backend, <Screen />)
  await expect.poll(() => step?.value).toBe('zeta/quick')
  await Promise.all([step?.onSave('zeta/slow'), step?.onSaveEffort('high')])
  expect(row).toMatchObject({ model: 'zeta/slow', effort: 'high' })
})

test('a refused key stays typed; a taken one is shown by its end', async () => {
  const setAt = '2026-11-27T12:05:00.000Z'
  let known: object | null = null
  const backend = fakeBackend({
    'model.status': () => known,
    'model.set': ({ key }) => {
      if (key !== 'sk-ant-good') throw new RpcError('INVALID_KEY', 'The model key was refused', 400)
      return (known = { provider: 'anthropic', hint: 'good', setAt })
    },
  })
  renderWith(backend, <OwnModelKeySetting placeId="me" whose="you pay for" />)
  const field = page.getByPlaceholder('sk-ant-…')
  await expect.element(page.getByRole('button', { name: 'Add' })).toBeDisabled()
  await userEvent.fill(field, ' sk-ant-bad ')
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByRole('button', { name: 'Add' })).toBeEnabled()
  await expect.element(field).toHaveValue(' sk-ant-bad ')
  await userEvent.fill(field, ' sk-ant-good ')
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByText('Ends in good. Added Nov 27, 2026.')).toBeVisible()
})
