import '#design/sheets.css'
import { expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { InviteLinkRow } from './invite-link-row.tsx'
import * as serversExamples from './servers.examples.tsx'

test('everybody can use them in each of their states', () => checkExamples(serversExamples))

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

test('whoever waits on the button for the link copies it with Enter', async () => {
  const onCopy = vi.fn()
  const { host, rerender } = render(<InviteLinkRow label="Link" onCopy={onCopy} />)
  host.querySelector<HTMLElement>('[data-copy]')?.focus()
  await userEvent.keyboard('{Enter}')
  rerender(<InviteLinkRow label="Link" value="abc" onCopy={onCopy} />)
  await userEvent.keyboard('{Enter}')
  expect(onCopy.mock.calls).toEqual([['abc']])
})
