import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { getDraft, MINE, setDraft, textIn } from '#src/host/drafts/drafts.ts'
import { render } from '#src/lib/testing/render.tsx'
import { ConfirmDialog } from './confirm-dialog.tsx'
import * as dialogExamples from './dialogs.examples.tsx'
import { NameDialog } from './name-dialog.tsx'
import { ReportDialog } from './report-dialog.tsx'

const dialog = () => document.querySelector('[role="dialog"], [role="alertdialog"]')
const button = (name: string) =>
  Array.from(dialog()?.querySelectorAll('button') ?? []).find(({ textContent }) => textContent === name)
const press = async (name: string) => userEvent.click(button(name) ?? document.body)
const field = (index = 0) => dialog()?.querySelectorAll('input, textarea')[index] ?? document.body
const notices = () => defaultToaster.toasts().map(({ title }) => title)

test('everybody can use them', () => checkExamples(dialogExamples))

test('what has to be typed is compared to the letter, and Enter confirms once', async () => {
  const answer = Promise.withResolvers<void>()
  const [onConfirm, onClose] = [vi.fn(() => answer.promise), vi.fn()]
  const texts = { title: 'Delete Tidepool?', description: 'All of it goes.', action: 'Delete forever' }
  render(<ConfirmDialog {...texts} typed="Tidepool" onConfirm={onConfirm} onClose={onClose} />)
  await userEvent.fill(field(), 'tidepool')
  expect(button('Delete forever')?.disabled).toBe(true)
  expect(button('Delete forever')?.dataset.agentConfirm).toBe('Delete Tidepool? All of it goes.')
  await userEvent.keyboard('{Enter}')
  await userEvent.fill(field(), 'Tidepool')
  await userEvent.keyboard('{Enter}{Enter}')
  expect([onConfirm.mock.calls, onClose.mock.calls]).toEqual([[['']], []])
  answer.reject(new Error('Too late.'))
  await expect.poll(() => onClose.mock.calls.length).toBe(1)
  expect(notices()).toContain('Too late.')
})

test('what must be held isn’t confirmed by a key', async () => {
  const onConfirm = vi.fn()
  render(
    <ConfirmDialog
      title="?"
      description="!"
      action="Ban"
      hold
      reasonPlace="ban"
      onConfirm={onConfirm}
      onClose={() => {}}
    />,
  )
  await userEvent.fill(field(), 'Spam')
  await userEvent.keyboard('{Enter}')
  expect([button('Hold to ban')?.disabled, onConfirm.mock.calls.length]).toEqual([false, 0])
})

test('a name is saved trimmed and once, and stays when that failed', async () => {
  const answer = Promise.withResolvers<void>()
  const onSubmit = vi.fn().mockReturnValueOnce(answer.promise)
  const onClose = vi.fn()
  render(
    <NameDialog
      title="Create channel"
      action="Create"
      withType
      initialType="voice"
      onSubmit={onSubmit}
      onClose={onClose}
    />,
  )
  await expect.poll(() => document.activeElement).toBe(field())
  await userEvent.fill(field(), '  ')
  await userEvent.keyboard('{Enter}')
  expect([button('Create')?.disabled, onSubmit.mock.calls.length]).toEqual([true, 0])
  await userEvent.fill(field(), ' lounge ')
  await userEvent.keyboard('{Enter}{Enter}')
  answer.reject(new Error())
  await expect.poll(notices).toContain("Couldn't save")
  expect([onSubmit.mock.calls, onClose.mock.calls.length]).toEqual([[['lounge', 'voice']], 0])
  await press('Text')
  expect(document.activeElement).toBe(field())
  await press('Create')
  await expect.poll(() => onClose.mock.calls.length).toBe(1)
  expect([onSubmit.mock.lastCall, field()]).toMatchObject([['lounge', 'text'], { value: 'lounge' }])
})

test('an unchanged name closes the dialog, and an empty one is submitted where it may be', async () => {
  const [onSubmit, onClose] = [vi.fn(), vi.fn()]
  const ask = (props: object) => <NameDialog {...{ title: 'Name', action: 'Save', onSubmit, onClose }} {...props} />
  const { unmount } = render(ask({ initial: 'general' }))
  await userEvent.fill(field(), 'general ')
  await userEvent.keyboard('{Enter}')
  expect([onSubmit.mock.calls, onClose.mock.calls.length]).toEqual([[], 1])
  unmount()
  render(ask({ optional: true }))
  await press('Save')
  await expect.poll(() => onClose.mock.calls.length).toBe(2)
  expect(onSubmit.mock.calls).toEqual([['', 'text']])
})

test('a topic of several lines keeps them', async () => {
  const onSubmit = vi.fn()
  render(<NameDialog title="Topic" action="Save" initial={'One\nTwo'} onSubmit={onSubmit} onClose={() => {}} />)
  await userEvent.type(field(), '{Control>}{End}{/Control}!')
  await press('Save')
  expect(onSubmit.mock.lastCall?.[0]).toBe('One\nTwo!')
})

test('a name that nobody typed isn’t saved, and somebody else’s newer one only replaced on purpose', async () => {
  const [onSubmit, onClose] = [vi.fn(), vi.fn()]
  const ask = (initial: string) => (
    <NameDialog title="Rename" action="Save" initial={initial} onSubmit={onSubmit} onClose={onClose} />
  )
  const { rerender } = render(ask('ideas'))
  rerender(ask('plans'))
  await expect.poll(() => document.activeElement).toBe(field())
  expect(field()).toMatchObject({ value: 'plans' })
  await userEvent.keyboard('{Enter}')
  expect([onSubmit.mock.calls.length, onClose.mock.calls.length]).toEqual([0, 1])
  await userEvent.fill(field(), 'mine')
  rerender(ask('theirs'))
  await userEvent.keyboard('{Enter}')
  expect(onSubmit).not.toHaveBeenCalled()
  await press('Save mine')
  await expect.poll(() => onSubmit.mock.calls).toEqual([['mine', 'text']])
})

test('a report goes to those that it names, and what was written for it stays until then', async () => {
  const onSend = vi.fn().mockRejectedValueOnce(new Error('Slow down.'))
  const onClose = vi.fn()
  const place = textIn(MINE, 'report:ben')
  setDraft(place, ' Links ')
  render(<ReportDialog subjectId="ben" subject="Ben" serverName="Tidepool" onSend={onSend} onClose={onClose} />)
  expect([
    dialog()?.textContent?.includes('The moderators of Tidepool read it.'),
    button('Send report')?.disabled,
  ]).toEqual([true, true])
  await page.getByRole('combobox').click()
  await page.getByRole('option', { name: 'Spam' }).click()
  button('Send report')?.click()
  await expect.poll(notices).toContain('Slow down.')
  await expect.poll(() => button('Send report')?.disabled).toBe(false)
  expect([onSend.mock.lastCall, onClose.mock.calls.length, getDraft(place)]).toEqual([
    [{ reason: 'spam', note: 'Links', toOperator: false }],
    0,
    ' Links ',
  ])
  dialog()?.querySelector<HTMLElement>('[role="checkbox"]')?.click()
  await expect.element(page.getByRole('checkbox')).toBeChecked()
  button('Send report')?.click()
  await expect.poll(() => onClose.mock.calls.length).toBe(1)
  expect([onSend.mock.lastCall, getDraft(place)]).toEqual([[{ reason: 'spam', note: 'Links', toOperator: true }], ''])
})
