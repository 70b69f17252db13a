import { screen } from '#modules/screen/contract.ts'
import type { Call, Walk } from '#modules/screen/data.ts'
import { afterStep, walkOn } from '../actors/bot-walks.ts'
import { askPage, finishCall, moveWalk, screenCalls, walks } from '../places/walks.ts'
import { defineHandlers, type AnyCaller, type Caller } from '../server/handlers.ts'
import { checkMove } from '../server/moves.ts'

type Asked = { readonly placeId: string; readonly walkId?: string | undefined }

export const screenModule = defineHandlers(screen, {
  lead({ placeId }, context) {
    const walk = ownWalk(context, { placeId })
    if (!walk) throw context.refuse('NOT_APPROVED')
    return walk
  },

  // Answers can't wait in here. Whoever asks hears of the page's answer by the event `finished`.
  read: ({ input, ...asked }, context) => ({ state: ask(context, asked, { kind: 'read', input }), result: '' }),
  act: ({ input, ...asked }, context) => ({ state: ask(context, asked, { kind: 'act', input }), result: '' }),
  suggest: ({ input, ...asked }, context) => ({ state: ask(context, asked, { kind: 'suggest', input }) }),

  finish({ id, callId, ok, result }, context) {
    const walk = personsWalk(context, id)
    const known = screenCalls(context.store).get(callId)
    if (known?.walkId !== id) throw context.refuse('NO_CALL')
    if (known.state !== 'waiting') return known
    const call = finishCall(context, walk, known, { state: ok ? 'done' : 'failed', result })
    afterStep(context, id)
    return call
  },

  stop({ id }, context) {
    const walk = personsWalk(context, id)
    checkMove(context, screen.states, walk.state)
    return moveWalk(context, walk, 'stopped')
  },

  carryOn({ id }, context) {
    const walk = personsWalk(context, id)
    checkMove(context, screen.states, walk.state)
    walkOn(context, id)
    return moveWalk(context, walk, 'live')
  },

  end({ id }, context) {
    const walk = walks.get({ id }, context)
    checkMove(context, screen.states, walk.state)
    return moveWalk(context, walk, 'ended')
  },

  walk(asked, context) {
    const walk = ownWalk(context, asked)
    if (!walk) throw context.refuse('NO_WALK')
    return walk
  },

  get: walks.get,
})

function personsWalk(context: AnyCaller & Caller<'ONLY_A_PERSON'>, id: string): Walk {
  const walk = walks.get({ id }, context)
  if (walk.personId !== context.userId) throw context.refuse('ONLY_A_PERSON')
  return walk
}

/** The newest walk of a bot in a place. */
const ownWalk = ({ store, userId }: Caller<never>, { placeId, walkId }: Asked): Walk | undefined =>
  [...walks.rows(store).values()].findLast(
    walk => walk.botId === userId && walk.placeId === placeId && (!walkId || walk.id === walkId),
  )

function ask(context: Caller<'NO_WALK'>, asked: Asked, wanted: Pick<Call, 'kind' | 'input'>): Call['state'] {
  const walk = ownWalk(context, asked)
  if (!walk || (walk.state !== 'live' && wanted.kind !== 'suggest')) throw context.refuse('NO_WALK')
  return askPage(context, walk, wanted).state
}
