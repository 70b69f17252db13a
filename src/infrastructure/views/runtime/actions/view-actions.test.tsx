import { expect, test, vi } from 'vitest'
import type { ViewDefinition } from '../../format/view-definition.ts'
import { liveGateway, sightingsView } from '../../testing/live-views.ts'
import type { Reading } from '../reading.ts'
import { createViewRuntime } from '../screen/view-runtime.ts'
import type { ViewsGateway } from '../views-gateway.ts'

const version = 'a1'.repeat(32)
const keyId = 'b2'.repeat(16)
const fingerprint = 'c3'.repeat(32)
const field = (name: string) => ({ '@path': `/form/${name}` })
const key = { keyId: field('keyId'), expectedFingerprint: field('expectedFingerprint') }
const button = (id: string) => ({
  id,
  component: 'Button' as const,
  label: id,
  action: { event: { name: id, context: key } },
})

/** Looks up a relay key, to assign and to check it. */
const relayView: ViewDefinition = {
  schemaVersion: 1,
  id: 'relay',
  title: 'Relay',
  form: { name: '', turnSecret: '' },
  formSource: {
    sourceId: 'key',
    lookup: { field: 'name', path: '/keyId' },
    fields: {
      keyId: { path: '/keyId', readOnly: true },
      expectedFingerprint: { path: '/fingerprint', readOnly: true },
    },
  },
  components: [
    { id: 'root', component: 'Stack', children: ['secret', 'assign', 'check'] },
    { id: 'secret', component: 'Input', label: 'Secret', value: field('turnSecret'), secret: true, sensitive: true },
    button('assign'),
    button('check'),
  ],
  sources: [
    {
      id: 'key',
      nodeId: 'turn',
      load: 'on-demand',
      operation: 'capability',
      capability: { id: 'cloudflare.turn.lookup', version },
      input: {},
    },
  ],
  actions: [
    { id: 'assign', sourceId: 'key', client: 'turn-assign' },
    { id: 'check', sourceId: 'key', client: 'turn-check' },
  ],
}

const lookedUp = (assigned: boolean): Reading => ({ checkedAt: 1, data: { keyId, fingerprint, assigned } })

async function openView(view: ViewDefinition, own: Partial<ViewsGateway> = {}, revision = 4) {
  const host = { gateway: liveGateway(undefined, own), revision, draft: false, readOnly: false }
  const runtime = createViewRuntime(JSON.stringify(view), { host: () => host, graph: () => null })
  runtime.form.mount()
  runtime.readings.mount(revision, true)
  for (const { id } of view.sources) await runtime.readings.refresh(id)
  const press = async (name: string, context = {}, secret?: string) => {
    const action = { name, surfaceId: view.id, sourceComponentId: name, timestamp: '', context }
    const { privateActions, handleAction } = runtime.controls
    const event = { version: '1.0' as const, action }
    await Promise.resolve(privateActions[name]?.onAction?.(event, secret) ?? handleAction(event))
  }
  return { ...runtime, press, notice: () => runtime.state.get().notice?.text }
}

test.each<[string, Partial<ViewsGateway>, string]>([
  [
    'another revision',
    { onCatalog: async () => ({ revision: 5, nodes: [] }) },
    'This view changed. Reopen it before continuing.',
  ],
  ['no preview', { onPreview: undefined }, 'Refresh this resource and reopen its change preview.'],
  [
    'no connection',
    { onRead: async () => ({ checkedAt: 1, data: {} }) },
    'Refresh this resource and reopen its change preview.',
  ],
])('sends no change over %s', async (_, own, text) => {
  const onAction = vi.fn()
  const { press, notice } = await openView(sightingsView, { onAction, ...own })
  await press('archive', { words: 'owl' })
  expect(notice()).toBe(text)
  expect(onAction).not.toHaveBeenCalled()
})

test('hands a secret to the gateway alone, and then forgets it', async () => {
  const onTurnAssign = vi.fn(async () => undefined)
  const onRead = vi.fn(async () => lookedUp(false))
  const { press, notice, form } = await openView(relayView, { onRead, onTurnAssign })
  const context = { keyId, expectedFingerprint: fingerprint }
  await press('assign', context, '')
  expect(onTurnAssign).not.toHaveBeenCalled()
  await press('check', context)
  expect(notice()).toBe('Assign this existing key to the project before checking its relay.')

  const { generation } = form.get()
  await press('assign', context, 'hunter2')
  expect(onTurnAssign).toHaveBeenCalledWith({ nodeId: 'turn', ...context }, 'hunter2', expect.any(AbortSignal))
  expect(notice()).toContain('Existing key assigned to this project and connection.')
  expect(form.get().generation).toBeGreaterThan(generation)
  expect(JSON.stringify(form.get())).not.toContain('hunter2')
})

test('ends a check when another key is looked up', async () => {
  const onTurnCheck: ViewsGateway['onTurnCheck'] = (_, signal) =>
    new Promise((_resolve, reject) => {
      signal.addEventListener('abort', () => reject(new Error('Relay check cancelled.')))
    })
  const { press, notice, controls, state } = await openView(relayView, {
    onRead: async () => lookedUp(true),
    onTurnCheck,
  })
  const checking = press('check', { keyId, expectedFingerprint: fingerprint })
  await vi.waitFor(() => expect(state.get().running).toBeDefined())
  controls.handleEdit('/form/name')
  await checking
  expect(notice()).toBe('Relay check cancelled.')
  expect(state.get()).toMatchObject({ busy: false, running: undefined })
})
