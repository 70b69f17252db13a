import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { createAgent } from '#src/agent/tools/create-agent.ts'
import { render } from '#src/lib/testing/render.tsx'
import { viewIssues } from '../views/format/view-issues.ts'
import { liveGateway } from '../views/testing/live-views.ts'
import { ExampleWorkspace } from '../views/workspace/infrastructure-views-workspace.examples.tsx'
import { ResourceCommandsPanel } from './resource-commands/resource-commands-panel.tsx'
import { liveCommands } from './testing/live-commands.ts'
import { FINGERPRINT, imageView, KEY_ID, lookupGateway, relayView } from './testing/lookup-views.ts'

const button = (name: string) => page.getByRole('button', { name, exact: true })
const text = (words: string) => page.getByText(words, { exact: false })
const secret = page.getByLabelText('Key secret')

/** As an agent does it. */
const press = (ref: string) => createAgent().act({ steps: [{ ref, action: 'press' }] })

beforeEach(() => {
  vi.spyOn(window, 'reportError').mockImplementation(() => {}) // of what agents were refused
})
afterEach(() => {
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})

const answerWith = (answer: () => Response) => {
  const asked = vi.fn<(address: string, request: { readonly body: string }) => Promise<Response>>(async () => answer())
  vi.stubGlobal('fetch', asked)
  return asked
}

test('the example views are ones that may be saved', () => {
  expect([relayView, imageView].flatMap(view => viewIssues(view))).toEqual([])
})

test('a person assigns a relay key; the secret is sent once and shown nowhere', async () => {
  const asked = answerWith(() => Response.json(null))
  render(<ExampleWorkspace gateway={lookupGateway()} start="relay" />)
  await userEvent.fill(page.getByRole('textbox', { name: 'Key ID' }), KEY_ID)
  await userEvent.click(button('Look up key'))
  await userEvent.fill(secret, 'swordfish')
  expect(JSON.stringify(createAgent().snapshot())).not.toContain('swordfish')
  expect(await press('Assign existing key')).toMatchObject({ ok: false })
  await expect.element(text('A person with current project access must start this private TURN action')).toBeVisible()
  expect(asked).not.toHaveBeenCalled()

  await userEvent.fill(secret, 'swordfish')
  await userEvent.click(button('Assign existing key'))
  await expect.element(text('Existing key assigned to this project and connection.')).toBeVisible()
  await expect.element(secret).toHaveValue('')
  expect(asked).toHaveBeenCalledOnce()
  const target = { nodeId: 'db', keyId: KEY_ID, expectedFingerprint: FINGERPRINT }
  expect(JSON.parse(asked.mock.calls[0]?.[1].body ?? '')).toEqual({
    action: 'assign',
    groupId: 'p1',
    ...target,
    secret: 'swordfish',
  })
})

test('a person downloads the image that was looked up, and an agent can’t', async () => {
  const asked = answerWith(
    () => new Response(null, { status: 404, headers: { 'x-infrastructure-transfer-error': 'missing' } }),
  )
  render(<ExampleWorkspace gateway={lookupGateway()} start="image" />)
  await userEvent.fill(page.getByRole('textbox', { name: 'Image ID' }), 'birds/heron')
  await userEvent.click(button('Look up image'))
  expect(await press('Download image')).toMatchObject({ ok: false })
  await expect.element(text('A person must start this image download directly.')).toBeVisible()
  expect(asked).not.toHaveBeenCalled()
  await userEvent.click(button('Download image'))
  await expect.element(text('The selected image is missing.')).toBeVisible()
})

test('the commands of a resource take the place of its view, and give it back', async () => {
  await page.viewport(1280, 800)
  const gateway = liveGateway(undefined, { commands: liveCommands() })
  render(
    <ExampleWorkspace
      gateway={gateway}
      start="sightings"
      commandsPanel={props => <ResourceCommandsPanel {...props} />}
    />,
  )
  await userEvent.click(button('Resource commands'))
  await expect.element(page.getByRole('heading', { name: 'Database commands' })).toBeVisible()
  await userEvent.click(button('Back to workspace'))
  await expect.element(page.getByRole('cell', { name: 'Grey heron' })).toBeVisible()
})
