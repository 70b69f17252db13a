import '#design/sheets.css'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { Message } from '#design/message/message.tsx'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { pushRecentEmoji } from '../emoji/recent-emoji.ts'
import { MessageActionBar } from './message-action-bar.tsx'
import { MessageAttachments } from './message-attachments.tsx'
import { MessageEditBox } from './message-edit-box.tsx'
import { MessageContextMenu } from './message-menu.tsx'
import * as partsExamples from './message-parts.examples.tsx'
import { ReactionRow } from './reaction-row.tsx'

const nothing = () => {}

beforeEach(() => localStorage.clear())

test('everybody can use them in each of their states', () => checkExamples(partsExamples))

test('the bar offers to edit in place of the thread, and a press can wander over the emoji', async () => {
  const react = vi.fn()
  const items = [{ label: 'Copy text', onSelect: nothing }]
  render(
    <Message data-preview="hover" style={{ marginTop: 60 }}>
      <MessageActionBar label="Mara’s message" onReact={react} onEdit={nothing} onThread={nothing} more={items} />
    </Message>,
  )
  const names = page
    .getByRole('button')
    .elements()
    .map(button => button.getAttribute('aria-label'))
  expect(names).toEqual([
    ...['👍', '❤️', '😂', '🎉', '🔥'].map(emoji => `React with ${emoji}`),
    'Add reaction: Mara’s message',
    'Edit: Mara’s message',
    'More: Mara’s message',
  ])
  await userEvent.dragAndDrop(page.getByTitle('React with 👍'), page.getByTitle('React with 🎉'))
  expect(react).toHaveBeenCalledExactlyOnceWith('🎉')
  await userEvent.hover(document.body)
  await userEvent.keyboard('{Tab}{ArrowRight}{ArrowRight}{Enter}')
  expect(react).toHaveBeenLastCalledWith('❤️')
})

test('what was picked last comes first, but not the server’s own emoji', async () => {
  for (const emoji of ['🙂', '🚀', ':cat:']) pushRecentEmoji(emoji)
  const { host } = render(<MessageActionBar onReact={nothing} more={[]} />)
  const shown = Array.from(host.querySelectorAll('[title^="React"]'), ({ textContent }) => textContent)
  expect(shown).toEqual(['🚀', '🙂', '👍', '❤️', '😂'])
})

test('the menu tells whether Shift was held', async () => {
  const select = vi.fn()
  render(
    <MessageContextMenu items={[{ label: 'Delete', destructive: true, onSelect: select }]}>
      <p>Message</p>
    </MessageContextMenu>,
  )
  const remove = page.getByRole('menuitem', { name: 'Delete' })
  for (const modifiers of [undefined, ['Shift' as const]]) {
    await userEvent.click(page.getByText('Message'), { button: 'right' })
    await expect.element(remove).toHaveAttribute('data-agent-confirm', "Delete. This can't be undone.")
    await userEvent.click(remove, { modifiers })
    await expect.element(remove).not.toBeInTheDocument()
  }
  expect(select.mock.calls).toEqual([[false], [true]])
})

test('Enter saves an edit, Escape gives it up, and Shift makes a new line', async () => {
  const done = vi.fn()
  render(<input aria-label="Search" autoFocus />)
  render(<MessageEditBox text="Hi" maxLength={100} onDone={done} />)
  await expect.element(page.getByRole('textbox', { name: 'Edit message' })).toHaveFocus()
  await userEvent.keyboard(' Mara{Shift>}{Enter}{/Shift}Thanks {Enter}{Escape}')
  expect(done.mock.calls).toEqual([['Hi Mara\nThanks'], []])
})

test('five people who reacted are three names and two more', async () => {
  const reaction = { emoji: '👍', count: 5, mine: false, names: ['Ada', 'Ben', 'Cleo', 'Dan', 'Eve'] }
  const { rerender, host } = render(<ReactionRow reactions={[reaction]} onReact={nothing} />)
  await expect.element(page.getByTitle('Ada, Ben, Cleo and 2 more reacted with 👍')).toBeVisible()
  rerender(<ReactionRow reactions={[]} onReact={nothing} />)
  await expect.poll(() => host.innerHTML).toBe('')
})

test('a picture that couldn’t be loaded is asked for again with the connection', async () => {
  const failed = vi.fn<() => void>()
  document.addEventListener('error', failed, true)
  onTestFinished(() => document.removeEventListener('error', failed, true))
  render(<MessageAttachments files={[{ url: 'data:image/png,none', name: 'boat.png', type: 'image/png' }]} />)
  await expect.poll(() => failed.mock.calls.length).toBe(1)
  window.dispatchEvent(new Event('online'))
  await expect.poll(() => failed.mock.calls.length).toBe(2)
})

test('pictures keep their shape within bounds, other files open or are saved', async () => {
  const file = (name: string, type = '', width = 0, height = 0) => ({ url: `data:,${name}`, name, type, width, height })
  const { host } = render(
    <MessageAttachments
      files={[
        file('wide.png', 'image/png', 1600, 400),
        file('high.png', 'image/png', 300, 600),
        file('a.pdf', 'application/pdf'),
        file('a.zip', 'application/zip'),
      ]}
    />,
  )
  expect(Array.from(host.querySelectorAll('img'), ({ style }) => style.width)).toEqual(['400px', '160px'])
  await expect.element(page.getByRole('link', { name: 'Download a.zip' })).toHaveAttribute('download', 'a.zip')
  await userEvent.click(page.getByRole('button', { name: 'Preview a.pdf' }))
  await expect.element(page.getByRole('dialog')).toHaveTextContent('a.pdf')
})
