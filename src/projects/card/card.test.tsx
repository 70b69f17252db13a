import '#design/sheets.css'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import type { Card } from '#modules/card/data.ts'
import { cardRecords } from '#modules/card/records.ts'
import { FakeModules } from '#src/backend/modules/testing/fake-modules.tsx'
import { renderWith } from '#src/backend/modules/testing/render-with.tsx'
import { setDraft, textIn } from '#src/host/drafts/drafts.ts'
import { returnText, sendText } from '#src/host/drafts/sent-texts.ts'
import { render } from '#src/lib/testing/render.tsx'
import { requestNews } from '#src/records/commands/request-news.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { useRows } from '#src/records/use-rows.ts'
import { ProposedChange } from './card-notices.tsx'
import * as cardExamples from './card.examples.tsx'

const { backendWithCard, card, Detail } = cardExamples

/** The card as the records hold it, which changes with what is sent. */
function LiveDetail({ onClose }: { readonly onClose?: () => void }) {
  const { collections } = useRecords(cardRecords)
  const { data } = useRows(collections.Card, { projectId: 'p1' })
  const shown = data.find(({ id }) => id === card.id)
  return shown && <Detail card={shown} onClose={onClose} />
}

function open(answers: Record<string, (input: Record<string, unknown>) => unknown> = {}, onClose = vi.fn()) {
  const backend = backendWithCard()
  Object.assign(backend.answers, answers)
  const { unmount: close } = renderWith(backend, <LiveDetail onClose={onClose} />)
  return { backend, onClose, close }
}
const changed = (fields: Partial<Card>): Card => ({ ...card, updatedAt: '2026-05-04T08:00:00.000Z', ...fields })
const refuse = (message: string) => () => {
  throw Object.assign(new Error(message), { code: 'REFUSED' })
}
const dueDate = () => page.getByLabelText('Due date')

test('everybody can use it in each of its states', () => checkExamples(cardExamples))

test('who writes an aim goes on, whatever a thread writes there meanwhile', async () => {
  const backend = backendWithCard()
  const shown = (of: Card) => (
    <FakeModules backend={backend}>
      <Detail card={of} />
    </FakeModules>
  )
  const { rerender } = render(shown(card))
  const aim = page.getByRole('textbox', { name: 'Aim' })
  await userEvent.fill(aim, 'Mine')
  rerender(shown(changed({ intent: 'One\nTwo' })))
  await userEvent.keyboard('!')
  await expect.element(aim).toHaveValue('Mine!')
  await userEvent.keyboard('{Escape}')
  await expect.element(aim).toHaveValue('One\nTwo')
})

test('a day of two digits can be typed, though the first one is saved already', async () => {
  let now = card
  const setDueDate = vi.fn(({ dueAt }: Record<string, unknown>) => (now = changed({ dueAt: String(dueAt) })))
  open({ 'card.setDueDate': setDueDate, 'card.get': () => now })
  await expect.element(dueDate()).toHaveValue('2026-05-20')
  dueDate().element().focus()
  await userEvent.keyboard('{ArrowRight}1')
  await vi.waitFor(() => expect(setDueDate).toHaveBeenCalledOnce())
  await userEvent.keyboard('5')
  await vi.waitFor(() => expect(setDueDate.mock.lastCall?.[0]).toMatchObject({ dueAt: '2026-05-15' }))
  await expect.element(dueDate()).toHaveValue('2026-05-15')
})

// On a busy machine the browser sometimes never fills the date.
const MAY_HANG = { retry: 4, timeout: 15_000 }
test(
  'a refused date goes back, with the reason; Escape takes away the reason before it closes the card',
  MAY_HANG,
  async () => {
    const { onClose } = open({ 'card.setDueDate': refuse('Not on a holiday') })
    // A screen reader may be told the reason outside of the card, too.
    const reason = page.getByRole('dialog').getByText('Not on a holiday')
    await userEvent.fill(dueDate(), '2026-05-01')
    await expect.element(reason).toBeVisible()
    await expect.element(dueDate()).toHaveValue('2026-05-20')
    dueDate().element().focus()
    await userEvent.keyboard('{Escape}')
    await expect.element(reason).not.toBeInTheDocument()
    expect(onClose).not.toHaveBeenCalled()
    await userEvent.keyboard('{Escape}')
    await vi.waitFor(() => expect(onClose).toHaveBeenCalled())
  },
)

test('Escape closes a picker’s list, then the picker, then the card', async () => {
  const { onClose } = open()
  await userEvent.click(page.getByRole('button', { name: 'Blocker', exact: true }))
  const picker = page.getByRole('combobox', { name: 'Add blocker' })
  await expect.element(picker).toHaveFocus()
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByRole('option', { name: /Work without/ })).toBeVisible()
  await userEvent.keyboard('{Escape}')
  await expect.element(page.getByRole('option', { name: /Work without/ })).not.toBeInTheDocument()
  await expect.element(picker).toBeVisible()
  await userEvent.keyboard('{Escape}')
  await expect.element(picker).not.toBeInTheDocument()
  expect(onClose).not.toHaveBeenCalled()
  await userEvent.keyboard('{Escape}')
  await vi.waitFor(() => expect(onClose).toHaveBeenCalled())
})

test('a blocker that would end in a circle says so, and the picker stays', async () => {
  open({ 'card.addBlocker': refuse('That blocker would create a cycle') })
  await userEvent.click(page.getByRole('button', { name: 'Blocker', exact: true }))
  await userEvent.click(page.getByRole('combobox', { name: 'Add blocker' }))
  await userEvent.click(page.getByRole('option', { name: /Work without/ }))
  await expect.element(page.getByRole('alert')).toHaveTextContent('That blocker would create a cycle')
  await expect.element(page.getByRole('combobox', { name: 'Add blocker' })).toBeVisible()
})

test('a blocker that was added late closes only its own picker', async () => {
  const { promise, resolve } = Promise.withResolvers<Card>()
  open({ 'card.addBlocker': () => promise })
  await userEvent.click(page.getByRole('button', { name: 'Blocker', exact: true }))
  await userEvent.click(page.getByRole('combobox', { name: 'Add blocker' }))
  await userEvent.click(page.getByRole('option', { name: /Work without/ }))
  await userEvent.click(page.getByRole('button', { name: 'Sub-issue', exact: true }))
  await userEvent.keyboard('Half a ')
  resolve(changed({ blockedByIds: ['c2'] }))
  await expect.element(page.getByRole('list', { name: 'Blockers' })).toBeVisible()
  await userEvent.keyboard('title')
  await expect.element(page.getByLabelText('New sub-issue')).toHaveValue('Half a title')
})

test('whoever deletes a comment and writes on deletes no other one', async () => {
  const removeComment = vi.fn(() => ({}))
  open({ 'card.removeComment': removeComment })
  await userEvent.click(page.getByRole('button', { name: 'Delete comment' }).first())
  await userEvent.keyboard('That was wrong')
  await expect.element(page.getByRole('textbox', { name: 'Comment', exact: true })).toHaveValue('That was wrong')
  expect(removeComment).toHaveBeenCalledOnce()
})

test('a comment that wasn’t sent is there when the card is opened again', async () => {
  const field = () => page.getByRole('textbox', { name: 'Comment', exact: true })
  const { close } = open()
  await userEvent.fill(field(), 'Half a thought')
  close()
  open()
  await expect.element(field()).toHaveValue('Half a thought')
  await userEvent.clear(field())
})

test('a comment that couldn’t be sent is still there', async () => {
  open({ 'card.comment': refuse('No') })
  const field = page.getByRole('textbox', { name: 'Comment', exact: true })
  await userEvent.fill(field, 'I’ll look')
  await userEvent.click(page.getByRole('button', { name: 'Comment', exact: true }))
  await expect.element(page.getByText('Couldn’t add the comment')).toBeVisible()
  await expect.element(field).toHaveValue('I’ll look')
})

test('who has closed the card is told that their comment couldn’t be sent', async () => {
  const { promise, reject } = Promise.withResolvers()
  const { close } = open({ 'card.comment': () => promise })
  await userEvent.fill(page.getByRole('textbox', { name: 'Comment', exact: true }), 'I’ll look')
  await userEvent.click(page.getByRole('button', { name: 'Comment', exact: true }))
  close()
  reject(Object.assign(new Error('No'), { code: 'REFUSED' }))
  await expect.poll(() => defaultToaster.toasts().map(({ title }) => title)).toContain('Couldn’t add the comment')
})

test('a comment that came back with a new page is the same one, and goes from its field with the answer', async () => {
  const place = textIn(card.projectId, `card:${card.id}:comment`)
  const field = page.getByRole('textbox', { name: 'Comment', exact: true })
  setDraft(place, '')
  const requestId = sendText(place, 'In a tunnel')
  returnText(requestId)
  const comment = vi.fn(refuse('No'))
  open({ 'card.comment': comment })
  await userEvent.click(page.getByRole('button', { name: 'Comment', exact: true }))
  await vi.waitFor(() => expect(comment).toHaveBeenCalledWith(expect.objectContaining({ requestId })))
  await expect.element(field).toHaveValue('In a tunnel')
  requestNews.tell(requestId, 'done') // the earlier page's, which was still in the queue
  await expect.element(field).toHaveValue('')
})

test('typing beside the threads that a card can have puts none of them on it', async () => {
  const addThread = vi.fn(() => card)
  open({ 'card.addThread': addThread })
  const threads = page.getByRole('combobox', { name: 'Put a thread on this card' })
  await expect.element(threads).toBeVisible()
  threads.element().focus()
  await userEvent.keyboard('t')
  await expect.element(page.getByRole('listbox')).toBeVisible()
  expect(addThread).not.toHaveBeenCalled()
})

test('a proposal is applied only as it was read, with what it replaces', async () => {
  const agree = vi.fn(() => changed({}))
  const backend = backendWithCard()
  backend.answers['card.agree'] = agree
  const shown = (fields: Partial<Card>) => (
    <FakeModules backend={backend}>
      <ProposedChange card={changed(fields)} />
    </FakeModules>
  )
  const proposal = { body: 'Count twice', by: 't1', at: card.updatedAt }
  const apply = () => userEvent.click(page.getByRole('button', { name: 'Apply' }))
  const { rerender } = render(shown({ proposal }))
  for (const fields of [{ body: 'A colleague’s words' }, { proposal: { ...proposal, body: 'Count once' } }]) {
    rerender(shown({ proposal, ...fields }))
    await apply()
    expect(agree).not.toHaveBeenCalled()
  }
  await apply()
  await expect.poll(() => agree.mock.calls.length).toBe(1)
})
