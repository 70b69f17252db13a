import type { ViewDefinition } from '../../views/format/view-definition.ts'
import type { Reading } from '../../views/runtime/reading.ts'
import type { ViewsGateway } from '../../views/runtime/views-gateway.ts'
import { liveGateway } from '../../views/testing/live-views.ts'
import { downloadInfrastructureImage } from '../image-download/download-infrastructure-image.ts'
import { checkTurnRelay } from '../relay-check/check-turn-relay.ts'
import { assignTurnKey } from '../relay-check/turn-requests.ts'

const version = 'a1'.repeat(32)
export const KEY_ID = 'b2'.repeat(16)
export const FINGERPRINT = 'c3'.repeat(32)

const field = (name: string) => ({ '@path': `/form/${name}` })
const button = (id: string, label: string, context: object) => ({
  id,
  component: 'Button' as const,
  label,
  action: { event: { name: id, context } },
})
const source = (capability: string) => ({
  id: 'found',
  nodeId: 'db',
  label: 'Lookup',
  load: 'on-demand' as const,
  operation: 'capability' as const,
  capability: { id: capability, version },
  input: {},
})

const key = { keyId: field('keyId'), expectedFingerprint: field('expectedFingerprint') }

/** Looks a relay key up, assigns it to the project and checks it. */
export const relayView: ViewDefinition = {
  schemaVersion: 1,
  id: 'relay',
  title: 'Relay',
  form: { wanted: '', turnSecret: '' },
  formSource: {
    sourceId: 'found',
    lookup: { field: 'wanted', path: '/keyId' },
    fields: {
      keyId: { path: '/keyId', readOnly: true },
      expectedFingerprint: { path: '/fingerprint', readOnly: true },
    },
  },
  components: [
    { id: 'root', component: 'Stack', children: ['wanted', 'find', 'secret', 'buttons'] },
    { id: 'wanted', component: 'Input', label: 'Key ID', value: field('wanted') },
    button('find', 'Look up key', { keyId: field('wanted') }),
    {
      id: 'secret',
      component: 'Input',
      label: 'Key secret',
      value: field('turnSecret'),
      secret: true,
      sensitive: true,
    },
    { id: 'buttons', component: 'Row', children: ['assign', 'check'] },
    button('assign', 'Assign existing key', key),
    button('check', 'Check relay', key),
  ],
  sources: [source('cloudflare.turn.lookup')],
  actions: [
    { id: 'find', sourceId: 'found' },
    { id: 'assign', sourceId: 'found', client: 'turn-assign' },
    { id: 'check', sourceId: 'found', client: 'turn-check' },
  ],
}

/** Looks an image up and saves it. */
export const imageView: ViewDefinition = {
  schemaVersion: 1,
  id: 'image',
  title: 'Images',
  form: { wanted: '' },
  formSource: {
    sourceId: 'found',
    lookup: { field: 'wanted', path: '/imageId' },
    fields: {
      imageId: { path: '/imageId', readOnly: true },
      expectedFingerprint: { path: '/fingerprint', readOnly: true },
    },
  },
  components: [
    { id: 'root', component: 'Stack', children: ['wanted', 'buttons'] },
    { id: 'wanted', component: 'Input', label: 'Image ID', value: field('wanted') },
    { id: 'buttons', component: 'Row', children: ['find', 'download'] },
    button('find', 'Look up image', { imageId: field('wanted') }),
    button('download', 'Download image', {
      imageId: field('imageId'),
      expectedFingerprint: field('expectedFingerprint'),
    }),
  ],
  sources: [source('cloudflare.images.image.read')],
  actions: [
    { id: 'find', sourceId: 'found' },
    { id: 'download', sourceId: 'found', download: 'cloudflare-image' },
  ],
}

const lookedUp = (): Reading => ({
  checkedAt: Date.now(),
  binding: 'one',
  data: { keyId: KEY_ID, imageId: 'birds/heron', fingerprint: FINGERPRINT, assigned: true },
})

/** Finds every key and image, and hands what is private to the backend. */
export const lookupGateway = (): ViewsGateway =>
  liveGateway(
    { revision: 4, views: [relayView, imageView] },
    {
      onRead: async () => lookedUp(),
      onAction: async () => lookedUp(),
      onDownload: (image, signal) => downloadInfrastructureImage('p1', image, '/', signal),
      onTurnAssign: (target, secret, signal) => assignTurnKey('', 'p1', target, secret, signal),
      onTurnCheck: (target, signal, onProgress) => checkTurnRelay('', 'p1', target, signal, onProgress),
    },
  )
