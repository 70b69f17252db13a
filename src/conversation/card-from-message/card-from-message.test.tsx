import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { MwToastViewport } from '#design/overlays/toast-viewport.tsx'
import type { Card } from '#modules/card/data.ts'
import { sampleChannel, sampleProject, sampleServer } from '#modules/testing/sample-rows.ts'
import { renderWith } from '#src/backend/modules/testing/render-with.tsx'
import { toChatNativeChannel } from '#src/places/directory/chat-channel.ts'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import './card-from-message-dialog.tsx' // a busy computer takes long to load it late
import { projectsOfServer, projectsOfViewer } from './card-projects.ts'
import { useCardFromMessage } from './use-card-from-message.tsx'

const member = (...rights: ('read' | 'write')[]) => ({ members: [{ id: 'me', kind: 'person' as const, rights }] })
const projects = [
  sampleProject('p1', { ...member('read', 'write'), name: 'Tides' }),
  sampleProject('p2', { ...member('read'), name: 'Boats' }),
  sampleProject('p3', { ...member('write'), name: 'Old', state: 'archived' }),
  sampleProject('p4', { ...member('write'), name: 'Elsewhere' }),
]
const channels = projects.slice(0, 3).map(project => toChatNativeChannel(sampleChannel(project.id), project))
const shore = { _id: 's1', name: 'Shore', channels }
const names = (found: readonly { readonly name: string }[]) => found.map(({ name }) => name)

test('cards go to the projects in which somebody may write', () => {
  expect(names(projectsOfServer(projects, shore, 'me', false))).toEqual(['Tides'])
  expect(names(projectsOfServer(projects, shore, 'owner', true))).toEqual(['Tides', 'Boats'])
  const everywhere = channels.map(channel => ({ ...channel, server_name: 'Shore' }))
  expect(projectsOfViewer(projects, everywhere, 'me')).toEqual([
    { id: 'p1', name: 'Tides', serverId: 's1', serverName: 'Shore' },
    { id: 'p4', name: 'Elsewhere' },
  ])
})

const card = { id: 'k/1', key: 'TIDE-1', projectId: 'p1', number: 1, title: 'Check the pump', body: '', intent: '' }
const made: Partial<Card> = { ...card, state: 'open', order: 1, createdBy: 'me' }
const at = '2026-11-27T12:05:00.000Z'

test('a card whose answer was lost isn’t made twice, and can be opened', async () => {
  const navigate = vi.fn()
  const create = vi.fn((_input: Record<string, unknown>): unknown => ({ ...made, createdAt: at, updatedAt: at }))
  create.mockImplementationOnce(() => {
    throw new TypeError('Failed to fetch')
  })
  const backend = fakeBackend({
    'project.list': () => projects,
    'server.mine': () => ({ items: [sampleServer('s1')] }),
    'card.list': () => [{ ...made, key: 'TIDE-0', sourceMessageId: 'm0', createdAt: at, updatedAt: at }],
  })
  backend.answers['card.create'] = create

  function Screen() {
    const { canCreateCard, openCreateCard, cardFor, dialog } = useCardFromMessage({
      viewerId: 'me',
      server: shore,
      navigate,
    })
    const source = { messageId: 'm1', placeId: 'channel:c1', text: '## Check the pump', authorName: 'Ana' }
    return (
      <>
        <button disabled={!canCreateCard} onClick={() => openCreateCard(source)}>
          Make a card
        </button>
        <p>{cardFor('m0')?.key}</p>
        {dialog}
        <MwToastViewport />
      </>
    )
  }
  renderWith(backend, <Screen />, 'me')
  await expect.element(page.getByText('TIDE-0')).toBeVisible()
  await page.getByRole('button', { name: 'Make a card' }).click()
  await expect.element(page.getByRole('dialog')).toHaveTextContent('From Ana')
  await expect.element(page.getByRole('textbox', { name: 'Title' })).toHaveFocus()
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByRole('dialog').getByRole('alert')).toBeVisible()
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByText('Created TIDE-1').first()).toBeVisible()

  const [first, second] = create.mock.calls.map(([input]) => input)
  expect(second).toEqual(first)
  expect(first).toMatchObject({ title: 'Check the pump', projectId: 'p1', sourceMessageId: 'm1', priority: 'none' })
  await page.getByRole('button', { name: 'Open' }).click()
  expect(navigate).toHaveBeenCalledWith('/channels/s1/p1?tab=tickets&card=k%2F1')
})
