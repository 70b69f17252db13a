import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { render } from '#src/lib/testing/render.tsx'
import * as botListExamples from './bot-list.examples.tsx'
import { BotList } from './bot-list.tsx'

test('everybody can use them', () => checkExamples(botListExamples))

test('a paused bot says so and can go on', async () => {
  const [onOpen, onPause] = [vi.fn(), vi.fn()]
  const scout = { id: 'b1', member: { name: 'Scout', bot: true }, where: '#app', paused: true }
  render(<BotList bots={[scout]} openLabel="Go to" onOpen={onOpen} onPause={onPause} />)
  await expect.element(page.getByText('#app · paused')).toBeVisible()
  await userEvent.click(page.getByRole('button', { name: 'Resume Scout' }))
  await userEvent.click(page.getByRole('button', { name: 'Go to Scout' }))
  expect([onPause.mock.calls, onOpen.mock.calls]).toEqual([[['b1', false]], [['b1']]])
})
