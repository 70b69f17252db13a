import { randomBytes } from 'node:crypto'
import { z } from '#core/zod.ts'
import { id } from '#modules/fields.ts'
import { fingerprint, nodeId } from '#modules/infrastructure/fields.ts'
import { TURN_RELAY, TurnKeyId } from '#modules/infrastructure/turn.ts'
import { checkScope } from '../places/scopes.ts'
import type { MakeChange } from '../server/change.ts'
import { json, notAllowed, type Ask, type Routes } from '../server/endpoint.ts'
import type { Store } from '../server/store.ts'

const LEASE_MS = 45_000

const key = { nodeId, keyId: TurnKeyId, expectedFingerprint: fingerprint }
const lease = { groupId: id.max(100), leaseId: z.uuid() }
const TurnRequest = z.discriminatedUnion('action', [
  z.strictObject({
    action: z.literal('assign'),
    groupId: lease.groupId,
    ...key,
    secret: z.string().regex(/^[\x21-\x7E]{1,1024}$/),
  }),
  z.strictObject({ action: z.literal('clear'), groupId: lease.groupId, ...key }),
  z.strictObject({ action: z.literal('begin'), ...lease, ...key }),
  z.strictObject({ action: z.literal('current'), ...lease }),
  z.strictObject({ action: z.literal('finish'), ...lease }),
])

type Lease = { readonly userId: string; readonly until: number }

/** The relay keys that projects use. Their secrets aren't kept: no provider is there to take them. */
const assignedKeys = (store: Store) => store.table<{ readonly by: string }>('infrastructureTurnKeys')
const leases = (store: Store) => store.table<Lease>('infrastructureTurnLeases')

/** Private keys and credentials of relays, which never go through the modules. */
export const infrastructureTurnRoutes = (change: MakeChange, person: (ask: Ask) => string): Routes => ({
  async 'POST /api/infrastructure/turn'(ask) {
    const userId = person(ask)
    const asked = TurnRequest.parse(await ask.json())
    return change(({ store }) => {
      checkScope({ store, userId }, asked.groupId, 'write')
      if ('keyId' in asked) {
        const assigned = [asked.groupId, asked.nodeId, asked.keyId, asked.expectedFingerprint].join(' ')
        if (asked.action === 'assign') assignedKeys(store).put(assigned, { by: userId })
        if (asked.action === 'clear') assignedKeys(store).remove(assigned)
        if (asked.action !== 'begin') return json({ assigned: asked.action === 'assign' })
        if (!assignedKeys(store).get(assigned)) throw notAllowed()
        const expiresAt = Date.now() + LEASE_MS
        leases(store).put(`${asked.groupId} ${asked.leaseId}`, { userId, until: expiresAt })
        const credentials = { username: randomBytes(12).toString('hex'), credential: randomBytes(24).toString('hex') }
        return json({ leaseId: asked.leaseId, expiresAt, iceServers: [{ urls: TURN_RELAY, ...credentials }] })
      }
      const leaseKey = `${asked.groupId} ${asked.leaseId}`
      const begun = leases(store).get(leaseKey)
      if (begun?.userId !== userId || begun.until < Date.now()) throw notAllowed()
      if (asked.action === 'finish') leases(store).remove(leaseKey)
      return json(asked.action === 'finish' ? { cleanup: 'expiry-only' } : { active: true })
    })
  },
})
