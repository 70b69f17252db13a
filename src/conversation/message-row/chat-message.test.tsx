import '#design/sheets.css'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { render } from '#src/lib/testing/render.tsx'
import * as messageExamples from './chat-message.examples.tsx'
import { ChatMessage } from './chat-message.tsx'
import { MessageSkeleton } from './message-skeleton.tsx'

test('everybody can use it in each of its states', () => checkExamples(messageExamples))

test('the picture and the name open one card', async () => {
  render(
    <ChatMessage author={{ name: 'Sonnet', spoken: 'Sonnet, coordinator', bot: true }} card="Plans the work">
      Hello
    </ChatMessage>,
  )
  const card = page.getByRole('dialog', { name: 'Sonnet, coordinator’s profile' })
  for (const name of ["Sonnet, coordinator's profile", 'Sonnet, coordinator']) {
    await userEvent.click(page.getByRole('button', { name, exact: true }))
    await expect.element(card).toHaveTextContent('Plans the work')
    await userEvent.keyboard('{Escape}')
    await expect.element(card).not.toBeInTheDocument()
  }
})

test('a long history holds as many places as it is told', () => {
  const { host } = render(<MessageSkeleton rows={2} />)
  expect(host.querySelectorAll('article')).toHaveLength(2)
})
