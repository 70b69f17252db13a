import '#design/sheets.css'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { render } from '#src/lib/testing/render.tsx'
import * as pickerExamples from './repository-picker.examples.tsx'
import { RepositoryPickerDialog } from './repository-picker-dialog.tsx'
import { mirrorChoice } from './repository-rules.ts'

const { githubWith, readyGitHub } = pickerExamples

test('everybody can use it in each of its states', () =>
  checkExamples({ examples: pickerExamples.examples, coveringExamples: pickerExamples.coveringExamples }))

test('a repository is linked once the question is answered; a failure keeps the answer', async () => {
  const onSelect = vi.fn().mockRejectedValueOnce(new Error('No')).mockResolvedValue(undefined)
  const onClose = vi.fn()
  render(
    <RepositoryPickerDialog
      github={githubWith(readyGitHub).github}
      alreadyAdded={['Tide/Charts']}
      ask={mirrorChoice}
      hasCode={async () => true}
      ownCode
      onSelect={onSelect}
      onClose={onClose}
    />,
  )
  await expect.element(page.getByRole('button', { name: 'Select tide/charts' })).toBeDisabled()
  await userEvent.fill(page.getByRole('searchbox'), ' APP ')
  await userEvent.click(page.getByRole('button', { name: 'Select tide/app' }))
  const link = page.getByRole('button', { name: 'Link repository' })
  await expect.element(link).toBeDisabled()
  await expect.element(page.getByText('you’ll pick whose main to keep')).toBeVisible()
  await userEvent.click(page.getByRole('radio').first())
  await userEvent.click(link)
  await expect.element(page.getByRole('alert')).toHaveTextContent('No')
  await userEvent.click(link)
  await vi.waitFor(() => expect(onClose).toHaveBeenCalledOnce())
  expect(onSelect).toHaveBeenLastCalledWith(expect.objectContaining({ fullName: 'tide/app' }), 'mirror')
})

test('when other repositories can be reached, the choice is dropped', async () => {
  const { github, show } = githubWith(readyGitHub)
  render(<RepositoryPickerDialog github={github} onSelect={async () => {}} onClose={() => {}} />)
  await userEvent.click(page.getByRole('button', { name: 'Select tide/app' }))
  const link = page.getByRole('button', { name: 'Link repository' })
  await expect.element(link).toBeEnabled()
  show({ ...readyGitHub, generation: 'tide:3' })
  await expect.element(link).toBeDisabled()
})
