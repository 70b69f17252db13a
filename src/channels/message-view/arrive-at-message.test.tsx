import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from '#src/lib/testing/render.tsx'
import { arriveAtMessage } from './arrive-at-message.ts'

test('who has gone on meanwhile isn’t called back to a message', async () => {
  const chat = (...shown: readonly string[]) => (
    <>
      <input />
      {shown.map(id => (
        <p key={id} id={`message-${id}`}>
          Hi
        </p>
      ))}
    </>
  )
  const { rerender } = render(chat())
  arriveAtMessage('m1', 'Ana: Hi')
  rerender(chat('m1'))
  await expect.element(page.getByRole('group', { name: 'Ana: Hi' })).toHaveFocus()
  arriveAtMessage('m2', 'Ana: Hi')
  await userEvent.click(page.getByRole('textbox'))
  rerender(chat('m1', 'm2'))
  await new Promise(resolve => requestAnimationFrame(resolve))
  await expect.element(page.getByRole('textbox')).toHaveFocus()
})
