import { seenPlace, type Place } from '../places/places.ts'
import { maySpeak } from '../places/scopes.ts'
import { notAllowed } from '../server/endpoint.ts'
import type { AnyCaller, Caller } from '../server/handlers.ts'

/** The place that a command names, if the caller sees it. Whoever doesn't just read must be one who may speak there. */
export function placeFor(context: AnyCaller & Caller, placeId: string): Place {
  const { store, userId, spec, refuse } = context
  const place = seenPlace(store, userId, placeId)
  if (!place) throw refuse('NOT_FOUND')
  if (spec.effect !== 'read' && !maySpeak(store, userId, placeId)) throw notAllowed()
  return place
}
