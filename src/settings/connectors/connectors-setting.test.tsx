import { beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import type { Connector } from '#modules/connector/data.ts'
import { sampleConnector } from '#modules/testing/sample-rows.ts'
import { renderWith } from '#src/backend/modules/testing/render-with.tsx'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import { ConnectorsSetting } from './connectors-setting.tsx'

const at = '2026-01-01T00:00:00.000Z'
const open = vi.spyOn(window, 'open')
beforeEach(() => void open.mockReset().mockReturnValue(null))

const button = (name: string) => page.getByRole('button', { name, exact: true })

function show(stored: Connector[], answers: Parameters<typeof fakeBackend>[0] = {}) {
  const backend = fakeBackend({
    'connector.listForPlace': () => stored,
    'connector.refresh': ({ id }) => stored.find(known => known.id === id),
    ...answers,
  })
  renderWith(backend, <ConnectorsSetting serverId="s" canEdit />)
  return backend
}

test('a service that was just added is signed in to at once, on its own page', async () => {
  const stored: Connector[] = []
  const startSignIn = vi.fn(() => ({ url: 'https://huggingface.co/sign-in' }))
  show(stored, {
    'connector.create': ({ name, url }) => {
      const added = sampleConnector('hf', { name: String(name), url: String(url), status: 'needsSignIn' })
      stored.push(added)
      return added
    },
    'binding.attach': ({ kind, thingId, placeId }) => ({ kind, thingId, placeId, attachedBy: 'me', attachedAt: at }),
    'connector.update': () => Object.assign(stored[0] ?? {}, { auth: { kind: 'oauth' } }),
    'connector.startSignIn': startSignIn,
  })
  await userEvent.click(button('Add connector'))
  await userEvent.click(button('Add Hugging Face'))
  await expect.element(page.getByText('huggingFace', { exact: true })).toBeVisible()
  await expect.element(page.getByText('Finish signing in in your browser.', { exact: false })).toBeVisible()
  expect(open.mock.calls.map(([address]) => address)).toEqual(['https://huggingface.co/sign-in'])
  const back = expect.stringMatching(/^http.*\/api\/connector-oauth\?id=hf$/)
  expect(startSignIn).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ id: 'hf', redirect: back }))
})

test('no page opens that could act in this one, and none for an agent', async () => {
  const backend = show(
    [
      sampleConnector('a', { status: 'needsSignIn', auth: { kind: 'oauth' } }),
      sampleConnector('b', { name: 'helper', protocol: 'a2a', status: 'needsSignIn' }),
    ],
    { 'connector.startSignIn': () => ({ url: 'javascript:alert(1)' }) },
  )
  await userEvent.click(button('Connect docs'))
  await expect.element(page.getByRole('alert')).toHaveTextContent('The sign-in page isn’t safe to open.')
  await userEvent.click(button('Refresh helper'))
  await expect.poll(() => backend.called()).toContain('connector.refresh')
  expect(open).not.toHaveBeenCalled()
})
