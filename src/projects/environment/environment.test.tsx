import '#design/sheets.css'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { render } from '#src/lib/testing/render.tsx'
import * as environmentExamples from './environment.examples.tsx'

const { ProjectEnvironment } = environmentExamples

test('everybody can use it in each of its states', async () => {
  // Its fields have fixed ids, so that links find them: there is one at a time.
  for (const [name, example] of Object.entries(environmentExamples.examples)) {
    await checkExamples({ examples: { [name]: example } })
  }
})

test('domains are saved as hosts, and one that is none is named and kept', async () => {
  const onSave = vi.fn(async () => {})
  render(<ProjectEnvironment onSave={onSave} />)
  const field = page.getByLabelText('Allowed domains')
  await userEvent.fill(field, 'a_b.com')
  await userEvent.tab()
  await expect.element(page.getByText(/^a_b.com isn’t a domain.* Your text is kept/)).toBeVisible()
  expect(onSave).not.toHaveBeenCalled()
  await userEvent.fill(field, 'HTTPS://API.Example.com/v1, *.b.org')
  await userEvent.tab()
  await vi.waitFor(() => expect(onSave).toHaveBeenCalledWith({ domains: ['api.example.com', '*.b.org'] }))
})

test('a change of the network takes along the one that is still being saved', async () => {
  const onSave = vi.fn(() => new Promise<void>(() => {}))
  render(<ProjectEnvironment onSave={onSave} />)
  await userEvent.fill(page.getByLabelText('Allowed domains'), 'api.example.com')
  await userEvent.click(page.getByRole('switch', { name: 'Allow package managers' }))
  const packageManagers = expect.any(Boolean)
  await vi.waitFor(() => expect(onSave).toHaveBeenLastCalledWith({ domains: ['api.example.com'], packageManagers }))
})

test('a line that is no variable is named, and nothing is thrown away', async () => {
  const onSave = vi.fn(async () => {})
  render(<ProjectEnvironment onSave={onSave} />)
  const field = page.getByLabelText('Environment variables')
  for (const line of ['1BAD=2', 'my-key=secret', 'API_URL: x']) {
    await userEvent.fill(field, `A="two\nlines" rest\n${line}`)
    await userEvent.tab()
    await expect.element(page.getByText(`${line} isn’t a variable, like KEY=value. Your text is kept.`)).toBeVisible()
  }
  await userEvent.fill(field, 'A=x # note\nCOLOR=#f00')
  await userEvent.tab()
  await expect.element(page.getByText(/^COLOR=#f00 would end at the #/)).toBeVisible()
  expect(onSave).not.toHaveBeenCalled()
})

test('a secret goes out with the usual header, and stays typed when it is refused', async () => {
  const onAddSecret = vi.fn(async () => {
    throw new Error('Too many secrets')
  })
  render(<ProjectEnvironment onAddSecret={onAddSecret} />)
  await userEvent.click(page.getByRole('button', { name: 'Add secret' }))
  await userEvent.fill(page.getByLabelText('Name', { exact: true }), 'Maps')
  await userEvent.fill(page.getByLabelText('Allowed websites'), 'maps.example.com')
  await userEvent.fill(page.getByLabelText('Header name'), '')
  await userEvent.fill(page.getByLabelText('Prefix'), '')
  await userEvent.fill(page.getByLabelText('Value'), 'key')
  await userEvent.click(page.getByRole('button', { name: 'Add', exact: true }))
  await expect.element(page.getByText('Too many secrets')).toBeVisible()
  const sent = { name: 'Maps', hosts: ['maps.example.com'], header: 'Authorization', prefix: '', value: 'key' }
  expect(onAddSecret).toHaveBeenCalledWith(sent)
  await expect.element(page.getByLabelText('Value')).toHaveValue('key')
})

test('Escape in a long text asks before it gives the text up, and at the question keeps it', async () => {
  const onSave = vi.fn(async () => {})
  render(<ProjectEnvironment onSave={onSave} />)
  const field = page.getByLabelText('Setup script')
  await userEvent.fill(field, 'make')
  await userEvent.keyboard('{Escape}{Escape}')
  await expect.element(field).toHaveValue('make')
  await expect.element(field).toHaveFocus()
  await userEvent.keyboard('{Escape}')
  await expect.element(page.getByText('Discard your changes to setup script?')).toBeVisible()
  await userEvent.click(page.getByRole('button', { name: 'Discard' }))
  await expect.element(field).toHaveValue('')
  await expect.element(field).toHaveFocus()
  expect(onSave).not.toHaveBeenCalled()
})
