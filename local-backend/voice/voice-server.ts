import { randomId } from '#core/random-id.ts'
import { z } from '#core/zod.ts'
import { voice } from '#modules/voice/contract.ts'
import { personOf } from '../people/sessions.ts'
import { homes } from '../places/places.ts'
import { endSession, sfuSessions } from '../places/voice.ts'
import type { MakeChange } from '../server/change.ts'
import type { Call } from '../server/commands.ts'
import { json, Refusal, type Ask, type Endpoint, type Routes } from '../server/endpoint.ts'
import type { Store } from '../server/store.ts'
import { NOBODY_SENDS, type Forwarder } from './forwarder.ts'

const offer = z.object({ type: z.enum(['offer', 'answer']), sdp: z.string() })
const Push = z.object({
  sessionDescription: offer,
  tracks: z.array(z.object({ trackName: z.string(), mid: z.string() })),
})
const Pull = z.object({ tracks: z.array(z.object({ sessionId: z.string(), trackName: z.string() })) })
const Renegotiation = z.object({ sessionDescription: offer })
const Closing = Renegotiation.extend({ tracks: z.array(z.object({ mid: z.string() })) })

type Tools = {
  readonly store: Store
  readonly call: Call
  readonly change: MakeChange
  readonly person: (ask: Ask) => string
}

/** The voice server's requests. What forwards the media is loaded with the first call. */
export function voiceServer({ store, call, change, person }: Tools) {
  let forwarder: Promise<Forwarder> | undefined
  let stops: readonly (() => void)[] = []
  let isStopping = false
  /** The tokens by which sessions were opened. */
  const tokens = new Map<string, string | undefined>()
  const load = async () => {
    const { createForwarder } = await import('./forwarder.ts')
    const isKept = (id: string) =>
      sfuSessions(store).get(id) !== undefined && personOf(store, tokens.get(id)) !== undefined
    const loaded = createForwarder(id => {
      tokens.delete(id)
      const { scopeId } = sfuSessions(store).get(id) ?? {}
      if (!scopeId) return
      change(context => {
        // Pages go on with their call once the backend is back.
        if (isStopping) return sfuSessions(store).remove(id)
        // A person whose connection has closed has left, also if they could no longer say so.
        endSession(context, scopeId, id)
      })
    })
    // People who left, were taken out or have signed out are neither seen nor heard any more.
    stops = ['voiceSfuSessions', 'sessions'].map(table => store.onWrite(table, () => loaded.keep(isKept)))
    return loaded
  }

  const unknownSession = () => new Refusal(404, 'NOT_FOUND', 'No voice session with this id')

  /** The caller's own session, and the way into the forwarder. */
  async function sessionOf(ask: Ask, sessionId: string, pulls: readonly string[] = []) {
    const userId = person(ask)
    const { scopeId = '' } = sfuSessions(store).get(sessionId) ?? {}
    const may = (sessions: readonly string[]) =>
      scopeId !== '' && call(userId, voice, 'sfuAuthorize', { scopeId, sessionId, pulls: [...sessions] }).allowed
    if (!forwarder || !may([])) throw unknownSession()
    return { forwarder: await forwarder, mayPull: may(pulls) }
  }

  const open: Endpoint = async ask => {
    const userId = person(ask)
    const roomId = ask.url.searchParams.get('room') ?? ''
    const scopeId = roomId.startsWith('dm:') ? roomId : `server:${homes(store).get(roomId) ?? ''}`
    forwarder ??= load()
    const forward = await forwarder
    const sessionId = randomId()
    call(userId, voice, 'sfuOpen', { scopeId, roomId, sessionId })
    tokens.set(sessionId, ask.token)
    forward.open(sessionId)
    return json({ sessionId })
  }

  const tracks: Endpoint = async ask => {
    person(ask) // before long lists are read
    const id = sessionIdOf(ask)
    const body = await ask.json()
    const push = Push.safeParse(body).data
    if (push) return json(await (await sessionOf(ask, id)).forwarder.push(id, push.sessionDescription, push.tracks))
    const pull = Pull.parse(body)
    const session = await sessionOf(
      ask,
      id,
      pull.tracks.map(({ sessionId }) => sessionId),
    )
    return json(session.mayPull ? await session.forwarder.pull(id, pull.tracks) : NOBODY_SENDS)
  }

  const negotiate: Endpoint = async ask => {
    const id = sessionIdOf(ask)
    const session = await sessionOf(ask, id)
    const body = await ask.json()
    if (ask.url.pathname.endsWith('/renegotiate')) {
      return json(await session.forwarder.renegotiate(id, Renegotiation.parse(body).sessionDescription))
    }
    const { sessionDescription, tracks: closed } = Closing.parse(body)
    return json(await session.forwarder.closeTracks(id, sessionDescription, closed))
  }

  const routes: Routes = {
    'GET /api/voice/sfu/generate-ice-servers'(ask) {
      person(ask)
      return json({ iceServers: [] })
    },
    'POST /api/voice/sfu/sessions/new': open,
    'POST /api/voice/sfu/sessions/*': tracks,
    'PUT /api/voice/sfu/sessions/*': negotiate,
  }
  return {
    routes,
    async stop() {
      isStopping = true
      for (const stop of stops) stop()
      await (await forwarder)?.stop()
    },
  }
}

const sessionIdOf = ({ url }: Ask) => url.pathname.split('/')[5] ?? ''
