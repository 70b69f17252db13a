import { expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { renderWith } from '#src/backend/modules/testing/render-with.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { fakePlaces, ME } from '../testing/fake-places.ts'
import { markedWords } from './marked-words.tsx'
import { spokenAuthor } from './message-card.tsx'
import { PlacePins } from './pinned-messages-popover.tsx'
import * as panelExamples from './side-panels.examples.tsx'

vi.mock(import('#src/backend/backend.ts'), async original => ({ ...(await original()), currentProfileId: () => 'me' }))

test('everybody can use them in each of their states', () => checkExamples(panelExamples))

test.each([
  ['Deploy the redeploy after deployment', ['deploy'], ['Deploy', 'deployment']],
  ['version 1.2 (beta) or 192', ['1.2', '(beta'], ['1.2', '(beta']],
  ['Élan and élans', ['elan'], ['Élan', 'élans']],
  ['nothing', [], []],
])('in %j the words %j are marked', (text, words, marked) => {
  const { host } = render(<p>{markedWords(text, words)}</p>)
  expect(host.textContent).toBe(text)
  expect(Array.from(host.querySelectorAll('mark'), mark => mark.textContent)).toEqual(marked)
})

test('a worker goes by the name of its place', () => {
  const worker = { name: 'Sonnet', spoken: 'Sonnet, in this thread' }
  expect(spokenAuthor(worker, { thread: 'Release' })).toEqual({ name: 'Release', spoken: 'Sonnet, in Release' })
  expect(spokenAuthor({ name: 'Ana' }, { thread: 'Release' })).toEqual({ name: 'Ana' })
})

test('a pin is taken off, and comes back', async () => {
  const places = fakePlaces()
  places.fill('dm:d1', 2)
  await places.backend.client.call('channel.pin', { placeId: 'dm:d1', messageId: 'm2', pinned: true })
  const onJump = vi.fn()
  const { host } = renderWith(places.backend, <PlacePins channelId="dm:d1" onJump={onJump} />, ME)
  const button = (name: string) => host.querySelector<HTMLButtonElement>(`button${name}`)
  await expect.poll(() => host.textContent).toContain('Message 2')
  const card = button('')
  if (card) await userEvent.click(card)
  expect(onJump).toHaveBeenCalledWith(expect.objectContaining({ id: 'm2' }))

  button('[title=Unpin]')?.click()
  await expect.poll(() => host.textContent).toContain('No pinned messages')
  const [notice] = defaultToaster.toasts()
  notice?.action?.onAction?.(new MouseEvent('click'), { source: 'mouse' })
  await expect.poll(() => host.textContent).toContain('Message 2')
})
