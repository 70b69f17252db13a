import { z } from '#core/zod.ts'
import { hearInSetup, setups, setupSession, stopSetup, type Setup } from '../actors/bot-setup.ts'
import { coordinatorSession, hearInProject, stopCoordinator } from '../actors/coordinator.ts'
import { filesOf, hasMessage, linesFrom, write, type SessionFile } from '../actors/sessions.ts'
import { hearInThread } from '../actors/thread-work.ts'
import { bots, directChats } from '../places/places.ts'
import type { Right } from '../places/scopes.ts'
import { mayDirect, workThreads } from '../places/work-threads.ts'
import type { Change, MakeChange } from '../server/change.ts'
import { json, notAllowed, Refusal, type Ask, type Routes } from '../server/endpoint.ts'
import type { Store } from '../server/store.ts'
import { giveUpload } from '../places/uploads.ts'

const id = z.string().min(1)
const File = z.object({ key: id, name: id, width: z.number().optional(), height: z.number().optional() })

/** A thread, a project's coordinator, or the making of a bot. */
const Address = z.object({
  threadId: id.optional(),
  projectId: id.optional(),
  // A stream is named after it, and a start reads the names of all streams in one line.
  setup: z.object({ id: id.max(200), placeId: id.optional(), editing: z.object({ id }).optional() }).optional(),
})
const Message = Address.extend({ text: z.string(), messageId: id, files: z.array(File).max(10).default([]) })
const Reading = Address.extend({ from: z.int().min(0) })
type Address = z.output<typeof Address>

type Session = {
  readonly name: string
  /** Who makes a bot is in no place yet. */
  readonly placeId?: string
  readonly hear: (change: Change, text: string, files: readonly SessionFile[]) => void
  readonly stop: (change: Change) => void
}

/** What people say to those who work for them. These calls are plain ones, without a contract. */
export function sessionRoutes(store: Store, change: MakeChange, person: (ask: Ask) => string): Routes {
  const say = async (ask: Ask) => {
    const by = person(ask)
    const { text, messageId, files, ...address } = Message.parse(await ask.json())
    change(context => {
      const session = sessionOf(store, by, address, 'write')
      if (hasMessage(store, session.name, messageId)) return
      const stored = filesOf(store, files)
      const { placeId } = session
      if (placeId) for (const { key } of stored) giveUpload(store, { key, by, placeId })
      write(context, session.name, { type: 'message', text, by, messageId, files: stored })
      session.hear(context, text, stored)
    })
    return json({ ok: true })
  }

  return {
    async 'POST /orpc/session/start'(ask) {
      const by = person(ask)
      const { projectId, setup } = Address.parse(await ask.json())
      if (setup) change(() => beginSetup(store, by, setup))
      else sessionOf(store, by, { projectId }, 'write')
      return json({ ok: true })
    },

    async 'POST /orpc/session/events'(ask) {
      const by = person(ask)
      const { from, ...address } = Reading.parse(await ask.json())
      // A dialog reads its setup before the person has said anything.
      const isAhead = address.setup && !setups(store).get(address.setup.id)
      const said = isAhead ? [] : linesFrom(store, sessionOf(store, by, address, 'read').name, from)
      const lines = said.map(line => `${JSON.stringify(line)}\n`)
      return { headers: { 'content-type': 'application/x-ndjson' }, body: lines.join('') }
    },

    async 'POST /orpc/session/stop'(ask) {
      const by = person(ask)
      const address = Address.parse(await ask.json())
      change(context => sessionOf(store, by, address, 'write').stop(context))
      return json({ ok: true })
    },

    'POST /orpc/session/send': say,

    /** What it was about to do it still does. */
    async 'POST /orpc/session/restart'(ask) {
      const by = person(ask)
      const { text, messageId, ...address } = Message.parse(await ask.json())
      change(context => {
        const { name } = sessionOf(store, by, address, 'write')
        if (!hasMessage(store, name, messageId)) write(context, name, { type: 'message', text, by, messageId })
      })
      return json({ ok: true })
    },
  }
}

function sessionOf(store: Store, userId: string, { threadId, projectId, setup }: Address, right: Right): Session {
  if (setup) {
    const known = setups(store).get(setup.id)
    if (known?.userId !== userId) throw new Refusal(404, 'NOT_FOUND', 'This bot setup hasn’t started')
    return {
      name: setupSession(known.id),
      hear: (change, text) => hearInSetup(change, known, text),
      stop: change => stopSetup(change, known.id),
    }
  }
  const thread = threadId ? workThreads.rows(store).get(threadId) : undefined
  const place = threadId ? thread?.projectId : projectId
  if (!place || !mayDirect(store, userId, place, right)) throw notAllowed()
  if (thread) {
    return {
      name: thread.id,
      placeId: place,
      hear: (change, text, files) => hearInThread(change, thread, userId, text.trim() || namesOf(files)),
      stop: () => {},
    }
  }
  return {
    name: coordinatorSession(place),
    placeId: place,
    hear: (change, text) => hearInProject(change, { projectId: place, userId, text }),
    stop: change => stopCoordinator(change, place),
  }
}

const namesOf = (files: readonly SessionFile[]) => files.map(({ name }) => name).join(', ')

function beginSetup(store: Store, userId: string, { id: setupId, placeId, editing }: NonNullable<Address['setup']>) {
  const known = setups(store).get(setupId)
  // What is said in it is kept as a chat of this id.
  const isForeign = known ? known.userId !== userId : directChats(store).get(setupId) !== undefined
  if (isForeign || (editing && bots(store).get(editing.id)?.makerId !== userId)) throw notAllowed()
  const setup: Setup = { id: setupId, userId, placeId, botId: editing?.id }
  if (!known) setups(store).put(setupId, setup)
}
