import '#design/sheets.css'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { InviteLinkRow } from './invite-link-row.tsx'
import { ServerInviteCard } from './server-invite-card.tsx'
import * as serversExamples from './servers.examples.tsx'

test('everybody can use them in each of their states', () => checkExamples(serversExamples))

test('Enter does what an invitation is for as soon as it is known', async () => {
  const answers = { onJoin: vi.fn(), onDismiss: vi.fn() }
  const { rerender } = render(<ServerInviteCard {...answers} invite={undefined} />)
  await expect.element(page.getByRole('button', { name: 'Join server' })).toBeDisabled()
  rerender(<ServerInviteCard {...answers} invite={{ id: 's1', name: 'Shore', inviter: 'Ana', members: 1 }} />)
  await expect.element(page.getByText('1 member', { exact: true })).toBeVisible()
  await userEvent.keyboard('{Enter}')
  expect(answers.onJoin).toHaveBeenCalledOnce()
  rerender(<ServerInviteCard {...answers} invite={null} />)
  await expect.element(page.getByRole('button', { name: 'Go home' })).toHaveFocus()
  expect(page.getByRole('button', { name: 'Join server' }).elements()).toEqual([])
})

test('a link says that it was copied until a moment after the last time', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const onCopy = vi.fn()
  const { host } = render(<InviteLinkRow label="Link" value="abc" onCopy={onCopy} />)
  const button = host.querySelector<HTMLElement>('[data-copy]')
  const drawn = () => new Promise(resolve => requestAnimationFrame(() => requestAnimationFrame(resolve)))
  const copy = async () => {
    button?.click()
    await drawn()
  }
  await copy()
  await vi.advanceTimersByTimeAsync(1000)
  await copy()
  await vi.advanceTimersByTimeAsync(1000)
  expect(button?.textContent).toBe('Copied')
  await vi.advanceTimersByTimeAsync(500)
  await drawn()
  expect(button?.textContent).toBe('Copy')
  expect(onCopy.mock.calls).toEqual([['abc'], ['abc']])
  vi.useRealTimers()
})
