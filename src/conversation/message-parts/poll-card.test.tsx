import '#design/sheets.css'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { render } from '#src/lib/testing/render.tsx'
import * as pollExamples from './poll-card.examples.tsx'
import { PollCard } from './poll-card.tsx'

const { lunch, voted } = pollExamples
const answer = (text: string) => page.getByRole('button', { name: text })

test('everybody can use it in each of its states', () => checkExamples(pollExamples))

test('a vote shows at once and stays until the backend’s own poll has it', async () => {
  const { promise, resolve } = Promise.withResolvers<void>()
  const card = (poll: typeof lunch) => <PollCard poll={structuredClone(poll)} onVote={() => promise} />
  const { host, rerender } = render(card(lunch))
  await expect.element(page.getByRole('group')).toHaveTextContent('6 votes · Vote to see the results')
  await userEvent.click(answer('Thursday'))
  await expect.element(answer('Thursday')).toHaveAttribute('aria-pressed', 'true')
  expect(host.textContent).toContain('5 · 71%')

  rerender(card(lunch)) // the same poll, read again
  expect(host.textContent).toContain('7 votes')
  resolve()
  await promise
  rerender(card(lunch))
  expect(host.textContent).toContain('7 votes')
  rerender(card({ ...voted, voters: 9 }))
  await expect.element(page.getByRole('group')).toHaveTextContent('9 votes')
})

test('a quick second click takes the vote back', async () => {
  const { host } = render(<PollCard poll={lunch} onVote={() => new Promise(() => {})} />)
  await userEvent.dblClick(answer('Thursday'))
  await expect.element(answer('Thursday')).toHaveAttribute('aria-pressed', 'false')
  expect(host.textContent).toContain('6 votes')
})

test('a refused vote is gone again', async () => {
  render(<PollCard poll={lunch} onVote={() => Promise.reject(new Error('That poll is closed'))} />)
  await userEvent.click(answer('Thursday'))
  await expect.element(page.getByRole('group')).toHaveTextContent('6 votes · Vote')
})

test('a poll ends by a second click within three seconds, and can be ended again after a failure', async () => {
  const end = vi.fn(() => Promise.reject(new Error('Only the author closes a poll')))
  render(<PollCard poll={lunch} onVote={async () => {}} onClose={end} />)
  await userEvent.click(answer('End poll'))
  await expect.element(answer('Click again to end')).toBeVisible()
  await expect.element(answer('End poll'), { timeout: 4000 }).toBeVisible()
  expect(end).not.toHaveBeenCalled()
  await userEvent.click(answer('End poll'))
  await userEvent.click(answer('Click again to end'))
  await expect.element(answer('End poll')).toBeEnabled()
  expect(end).toHaveBeenCalledOnce()
})
