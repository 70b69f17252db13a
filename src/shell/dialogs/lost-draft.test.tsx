import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { setDraft } from '#src/host/drafts/drafts.ts'
import { isLost, showLostDrafts } from '#src/host/drafts/lost-drafts.ts'
import { findTexts } from '#src/host/drafts/text-records.ts'
import { render } from '#src/lib/testing/render.tsx'
import { LostDraft } from './lost-draft.tsx'

test('who writes in a place that goes away goes on with their text, and ends it by a button', async () => {
  expect(showLostDrafts('#app is gone', ['c1'])).toBe(false)
  setDraft('c1', 'Text for [@ana](person:u1)')
  expect(showLostDrafts('#app is gone', ['c1', 'c3'])).toBe(true)
  render(<LostDraft />)
  const text = page.getByRole('textbox')
  await expect.element(text).toHaveFocus()
  await userEvent.keyboard(' more{Escape}')
  await expect.element(text).toHaveValue('Text for @ana more')
  await expect.element(page.getByRole('alertdialog', { name: '#app is gone' })).toBeVisible()

  setDraft('c4', 'Text c4')
  expect(showLostDrafts('The other one is gone', ['c4', 'c1'])).toBe(true)
  page.getByRole('button', { name: 'Discard' }).element().focus()
  await userEvent.keyboard('{Enter}')
  await expect.element(text).toHaveValue('Text c4')
  await userEvent.click(page.getByRole('button', { name: 'Discard' }))
  await expect.element(text).not.toBeInTheDocument()
  expect(findTexts(isLost)).toEqual([])
})

test('who writes something else goes on there', async () => {
  setDraft('c5', 'Text c5')
  render(
    <>
      <input aria-label="Other" />
      <LostDraft />
    </>,
  )
  const other = page.getByRole('textbox', { name: 'Other' })
  await userEvent.click(other)
  await userEvent.keyboard('one ')
  setDraft('c6', 'one')
  expect(showLostDrafts('#tides is gone', ['c5'])).toBe(true)
  await expect.element(page.getByRole('alertdialog', { name: '#tides is gone' })).toBeVisible()
  await userEvent.keyboard('two')
  await expect.element(other).toHaveValue('one two')
  await userEvent.click(page.getByRole('button', { name: 'Discard' }))
  await expect.element(page.getByRole('alertdialog')).not.toBeInTheDocument()
})
