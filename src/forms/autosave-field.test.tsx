import type { ComponentProps } from 'react'
import { expect, type Mock, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { DialogRoot } from '#kit/overlays/dialog/dialog-parts.tsx'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { MwSelectItem, MwSelectTrigger, MwSelectContent } from '#design/choices/select.tsx'
import { MwFieldLabel } from '#design/fields/field.tsx'
import { MwDialogContent } from '#design/overlays/dialog.tsx'
import { getDraft, setDraft } from '#src/host/drafts/drafts.ts'
import { isLost, showLostDrafts } from '#src/host/drafts/lost-drafts.ts'
import { findTexts } from '#src/host/drafts/text-records.ts'
import { endSession } from '#src/lib/session-scope.ts'
import { render } from '#src/lib/testing/render.tsx'
import { AutosaveFieldSelect } from './autosave-field-select.tsx'
import { AutosaveField, AutosaveFieldError, AutosaveFieldInput } from './autosave-field.tsx'

const topic = (props: Partial<ComponentProps<typeof AutosaveField<string>>>) => (
  <AutosaveField value="Plants" onSave={() => {}} {...props}>
    <MwFieldLabel>Topic</MwFieldLabel>
    <AutosaveFieldInput />
    <AutosaveFieldError />
  </AutosaveField>
)

const input = () => document.querySelector('input') ?? document.body.appendChild(document.createElement('input'))
const type = (text: string) => userEvent.fill(input(), text)
/** What was saved. */
const savedBy = (onSave: Mock) => onSave.mock.calls.map(([value]) => value)

test('a text is saved when it is left, once and without blanks around it', async () => {
  const answer = Promise.withResolvers<void>()
  const onSave = vi.fn(() => answer.promise)
  const { rerender } = render(topic({ onSave }))
  await type(' Trees ')
  await userEvent.keyboard('{Enter}')
  expect([savedBy(onSave), input().readOnly]).toEqual([['Trees'], true])
  input().focus()
  input().blur()
  answer.resolve()
  await expect.poll(() => input().readOnly).toBe(false)
  rerender(topic({ onSave, value: 'Trees' }))
  await type('Trees ')
  input().blur()
  await expect.poll(() => input().value).toBe('Trees')
  expect(onSave).toHaveBeenCalledOnce()
})

test('news from outside doesn’t take away what somebody types', async () => {
  const { rerender } = render(topic({}))
  rerender(topic({ value: 'Moss' }))
  expect(input().value).toBe('Moss')
  await type('Trees')
  rerender(topic({ value: 'Ferns' }))
  expect(input().value).toBe('Trees')
  await userEvent.keyboard('{Escape}')
  expect(input().value).toBe('Ferns')
})

test('nobody’s text is replaced without a word: the field shows both, and also when it is opened again', async () => {
  const onSave = vi.fn()
  const field = (value: string) => topic({ onSave, value, place: 'test-topic' })
  const { rerender } = render(field('Plants'))
  await type('Trees')
  rerender(field('Ferns'))
  await expect.element(page.getByRole('alert')).toHaveTextContent('Ferns')
  input().blur()
  rerender(<p>Elsewhere</p>)
  expect(onSave).not.toHaveBeenCalled()
  rerender(field('Ferns'))
  await userEvent.click(page.getByRole('button', { name: 'Save mine' }))
  expect(savedBy(onSave)).toEqual(['Trees'])
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument()
})

test('whoever was quicker while a text was on its way is asked about, too', async () => {
  const answer = Promise.withResolvers<void>()
  const onSave = vi.fn(() => answer.promise)
  const field = (value: string) => topic({ onSave, value })
  const { rerender } = render(field('Plants'))
  await type('Trees')
  input().blur()
  rerender(field('Trees'))
  rerender(field('Ferns'))
  answer.reject(Object.assign(new Error('Somebody else was quicker'), { code: 'OVERTAKEN' }))
  await expect.element(page.getByRole('alert')).toHaveTextContent('Ferns')
  expect(input().value).toBe('Trees')
})

test('a text that is being typed outlasts the page, and is saved when it is left later', async () => {
  const onSave = vi.fn()
  const field = topic({ onSave, place: 'test-reloaded' })
  const { rerender } = render(field)
  await type('Trees')
  rerender(<p>Reloading</p>)
  onSave.mockClear() // a page that ends saves nothing
  setDraft('test-reloaded', 'Trees', 'Plants')
  rerender(field)
  expect(input().value).toBe('Trees')
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument()
  rerender(<p>Elsewhere</p>)
  expect(savedBy(onSave)).toEqual(['Trees'])
  expect(getDraft('test-reloaded')).toBe('')
})

test('a kept text isn’t overtaken when what it was to replace comes after its field', async () => {
  const field = (value: string) => topic({ value, place: 'test-late' })
  setDraft('test-late', 'Trees', 'Plants')
  const { rerender } = render(field(''))
  rerender(field('Plants'))
  await expect.element(page.getByText('This isn’t saved yet.')).toBeVisible()
  expect(page.getByRole('button', { name: 'Save mine' }).elements()).toEqual([])
})

test('whoever has left a text that can’t be saved is told, finds it in its field again, and then saves it', async () => {
  const tellFailure = vi.spyOn(defaultToaster, 'error')
  const refusal = Promise.withResolvers<void>()
  const onSave = vi.fn().mockReturnValueOnce(refusal.promise)
  const field = (value: string) => topic({ onSave, value, place: 'test-unsaved' })
  const { rerender } = render(field('Plants'))
  await type('Trees')
  input().blur()
  rerender(<p>Elsewhere</p>)
  refusal.reject(new Error('Slow down.'))
  await expect.poll(() => getDraft('test-unsaved')).toBe('Trees')
  expect(tellFailure.mock.calls).toEqual([[{ title: 'Couldn’t save “Topic”', description: 'Slow down.' }]])
  rerender(field('Plants'))
  expect(input().value).toBe('Trees')
  input().focus()
  input().blur()
  await expect.poll(() => getDraft('test-unsaved')).toBe('')
  expect(savedBy(onSave)).toEqual(['Trees', 'Trees'])
})

test('a text whose place goes while it is saved is offered, and the refusal leaves it there', async () => {
  const refusal = Promise.withResolvers<void>()
  const place = 'test-gone/body'
  render(topic({ onSave: () => refusal.promise, place }))
  await type('Trees')
  input().blur()
  expect(showLostDrafts('It is gone', ['test-gone'])).toBe(true)
  refusal.reject(new Error('It is gone.'))
  await expect.element(page.getByText('It is gone.')).toBeVisible()
  expect(findTexts(isLost)).toMatchObject([{ place, news: 'It is gone', text: 'Trees' }])
})

test('what shows as saved can be written on at once, and a refusal takes nothing of that away', async () => {
  const answer = Promise.withResolvers<void>()
  const onSave = vi.fn(() => answer.promise)
  const { rerender } = render(topic({ onSave }))
  await type('Trees')
  input().blur()
  rerender(topic({ onSave, value: 'Trees' }))
  expect(input().readOnly).toBe(false)
  await type('Trees and moss')
  rerender(topic({ onSave }))
  answer.reject(new Error('No.'))
  await expect.element(page.getByText('No.')).toBeVisible()
  expect(input().value).toBe('Trees and moss')
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument()
})

test('a text is saved when its screen goes, unless that goes with the session', async () => {
  const onSave = vi.fn()
  const { rerender } = render(topic({ onSave }))
  await type('Trees')
  rerender(<p>Elsewhere</p>)
  rerender(topic({ onSave }))
  await type('Moss')
  endSession()
  rerender(<p>Signed out</p>)
  expect(savedBy(onSave)).toEqual(['Trees'])
})

test('a pasted text that is too long stays whole, and is saved once it is shortened', async () => {
  const onSave = vi.fn()
  render(
    <>
      <textarea defaultValue="Trees and ferns" />
      <AutosaveField value="" onSave={onSave}>
        <AutosaveFieldInput maxLength={6} />
        <AutosaveFieldError />
      </AutosaveField>
    </>,
  )
  document.querySelector('textarea')?.select()
  await userEvent.copy()
  input().focus()
  await userEvent.paste()
  await expect.element(page.getByText('Shorten this to 6 characters to save it. It has 15.')).toBeVisible()
  await userEvent.keyboard('!{Enter}')
  expect([input().value, onSave.mock.calls]).toEqual(['Trees and ferns', []])
  input().setSelectionRange(5, 15)
  input().focus()
  await userEvent.keyboard('{Delete}{Enter}')
  expect(savedBy(onSave)).toEqual(['Trees'])
})

test('a required text goes back when it is emptied', async () => {
  const onSave = vi.fn()
  render(topic({ onSave, required: true }))
  await type('  ')
  input().blur()
  await expect.poll(() => input().value).toBe('Plants')
  expect(onSave).not.toHaveBeenCalled()
})

test('a text that couldn’t be saved stays, with the reason; Escape takes it back before it closes a dialog', async () => {
  const onOpenChange = vi.fn()
  const onSave = vi.fn().mockRejectedValueOnce(new Error('Slow down.')).mockRejectedValueOnce(new Error())
  render(
    <DialogRoot defaultOpen onOpenChange={onOpenChange}>
      <MwDialogContent aria-label="Channel">{topic({ onSave })}</MwDialogContent>
    </DialogRoot>,
  )
  await expect.poll(() => document.activeElement).toBe(input())
  const dialog = document.querySelector('[role="dialog"]')
  await type('Trees ')
  input().blur()
  await expect.poll(() => dialog?.textContent).toContain('Slow down.')
  expect([input().value, input().getAttribute('aria-invalid')]).toEqual(['Trees ', 'true'])
  input().focus()
  input().blur()
  await expect.poll(() => dialog?.textContent).toContain('Couldn’t save. Try again.')

  input().focus()
  await userEvent.keyboard('{Escape}')
  await expect.poll(() => input().value).toBe('Plants')
  expect([dialog?.textContent?.includes('Couldn’t save'), onOpenChange.mock.calls.length]).toEqual([false, 0])
  await userEvent.keyboard('{Escape}')
  expect(onOpenChange).toHaveBeenCalledOnce()
})

test('a choice is saved at once, and goes back when that fails', async () => {
  const onSave = vi.fn().mockRejectedValueOnce(new Error('No.'))
  const { host } = render(
    <AutosaveField value="low" onSave={onSave}>
      <AutosaveFieldSelect>
        <MwSelectTrigger aria-label="Effort" />
        <MwSelectContent>
          <MwSelectItem value="low">Low</MwSelectItem>
          <MwSelectItem value="high">High</MwSelectItem>
        </MwSelectContent>
      </AutosaveFieldSelect>
      <AutosaveFieldError />
    </AutosaveField>,
  )
  const pick = async () => {
    await userEvent.click(host.querySelector('[role="combobox"]') ?? host)
    await userEvent.click(document.querySelectorAll('[role="option"]')[1] ?? host)
  }
  await pick()
  await expect.poll(() => host.textContent).toMatch(/Low.*No\./)
  await pick()
  await expect.poll(() => host.textContent).toMatch(/High/)
  expect(savedBy(onSave)).toEqual(['high', 'high'])
})
