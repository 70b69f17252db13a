import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { TURN_RELAY } from '#modules/infrastructure/turn.ts'
import { checkTurnRelay } from './check-turn-relay.ts'
import { RELAY_CANCELLED, RELAY_FAILED } from './relay-texts.ts'
import { assignTurnKey } from './turn-requests.ts'

const key = { nodeId: 'turn', keyId: 'a1'.repeat(16), expectedFingerprint: 'b2'.repeat(32) }
const DirectPeer = RTCPeerConnection

/** Meets its other without a relay, since none is there, and says that it went through one. */
class DisguisedPeer extends DirectPeer {
  constructor({ iceTransportPolicy }: RTCConfiguration) {
    expect(iceTransportPolicy).toBe('relay')
    super()
  }

  override async getStats() {
    const report = await super.getStats()
    const entries: object[] = []
    report.forEach((entry: object) => {
      entries.push('candidateType' in entry ? { ...entry, candidateType: 'relay' } : entry)
    })
    return new Map(entries.entries()) as unknown as RTCStatsReport
  }
}

type Sent = { readonly action: string; readonly leaseId: string }
type Answers = { readonly lease?: (leaseId: string) => object; readonly finish?: object; readonly current?: number }

let sent: Sent[] = []

function answer({ lease = () => ({}), finish = { cleanup: 'revocation-accepted' }, current = 200 }: Answers = {}) {
  vi.stubGlobal(
    'fetch',
    async (address: string, { body, signal, ...request }: RequestInit & { readonly body: string }) => {
      signal?.throwIfAborted()
      expect([address, request]).toMatchObject([
        '/api/infrastructure/turn',
        { credentials: 'include', redirect: 'error' },
      ])
      const asked = JSON.parse(body) as Sent
      sent.push(asked)
      const { action, leaseId } = asked
      const iceServers = [{ urls: TURN_RELAY, username: 'u', credential: 'c' }]
      const begun = { leaseId, expiresAt: Date.now() + 40_000, iceServers, ...lease(leaseId) }
      return Response.json(action === 'begin' ? begun : action === 'finish' ? finish : null, {
        status: action === 'current' ? current : 200,
      })
    },
  )
}

const check = (signal = new AbortController().signal, onProgress: (sentence: string) => void = () => {}) =>
  checkTurnRelay('', 'p1', key, signal, onProgress)
const actions = () => sent.map(({ action }) => action)

beforeEach(() => {
  sent = []
  vi.stubGlobal('RTCPeerConnection', DisguisedPeer)
  vi.spyOn(RTCIceCandidate.prototype, 'type', 'get').mockReturnValue('relay')
})
afterEach(() => {
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})

/** Of two peers in one page, Chromium 156 sometimes never sends the first message. */
const exchanging = { retry: 2 }

test('reports what two peers have exchanged, and ends the lease', exchanging, async () => {
  answer()
  expect(await check()).toMatchObject({ sentBytes: 512, receivedBytes: 512, cleanup: 'revocation-accepted' })
  expect(actions()).toEqual(['begin', 'current', 'finish'])
  expect(new Set(sent.map(({ leaseId }) => leaseId)).size).toBe(1)
})

test('says so when nobody confirms that the credentials are gone', exchanging, async () => {
  answer({ finish: { cleanup: 'done' } })
  expect(await check()).toMatchObject({ cleanup: 'unknown' })
})

test('a peer that finds a way around the relay proves nothing', async () => {
  vi.restoreAllMocks()
  answer()
  await expect(check()).rejects.toThrow(RELAY_FAILED)
  expect(actions()).toEqual(['begin', 'finish'])
})

test.each([
  ['of somebody else', () => ({ leaseId: crypto.randomUUID() })],
  ['that ends too soon', () => ({ expiresAt: Date.now() + 15_000 })],
  ['that lasts too long', () => ({ expiresAt: Date.now() + 61_000 })],
  ['with another relay', () => ({ iceServers: [{ urls: 'turn:a.example', username: 'u', credential: 'c' }] })],
  ['with more than was agreed on', () => ({ more: true })],
])('refuses a lease %s', async (_, lease) => {
  answer({ lease })
  await expect(check()).rejects.toThrow(RELAY_FAILED)
  expect(actions()).toEqual(['begin', 'finish'])
})

test('can be cancelled, and ends the lease all the same', async () => {
  answer()
  const caller = new AbortController()
  const done = check(caller.signal, sentence => sentence.startsWith('Connecting') && caller.abort())
  await expect(done).rejects.toThrow(RELAY_CANCELLED)
  expect(actions()).toEqual(['begin', 'finish'])
})

test('fails when the project has lost the key meanwhile', exchanging, async () => {
  answer({ current: 403 })
  await expect(check()).rejects.toThrow('This private TURN action is unavailable.')
})

test('assigns a key with its secret, and clears it without', async () => {
  answer()
  const { signal } = new AbortController()
  await assignTurnKey('', 'p1', key, 'swordfish', signal)
  await assignTurnKey('', 'p1', key, undefined, signal)
  expect(sent).toEqual([
    { action: 'assign', groupId: 'p1', ...key, secret: 'swordfish' },
    { action: 'clear', groupId: 'p1', ...key },
  ])
})
