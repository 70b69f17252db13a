import { z } from '#core/zod.ts'
import { parseJson } from '#src/lib/parse-json.ts'
import { readStored, store } from '#src/lib/stored-text.ts'
import { isServerPage } from '#src/navigation/place-ref.ts'

const STORED_UNDER = 'zul:last-place:v1'
const MAX_SERVERS = 64

const storedPlaces = z.record(z.string(), z.string())

/** Where the person was last in each server; the server that changed last stands last. */
let places: Map<string, string> | undefined

export const lastPlaceOf = (serverId: string): string | undefined => known().get(serverId)

/** The servers that the person was in, and hasn't been told to be gone. */
export const seenServers = (): readonly string[] => [...known().keys()]

/** A channel, or one of the server's own pages. */
export function rememberLastPlace(serverId: string | undefined, place: string | undefined): void {
  if (!serverId || serverId === 'dms' || !place || lastPlaceOf(serverId) === place) return
  const all = known()
  all.delete(serverId)
  all.set(serverId, place)
  places = new Map([...all].slice(-MAX_SERVERS))
  save()
}

export function forgetLastPlace(serverId: string): void {
  if (known().delete(serverId)) save()
}

/** The route that opens a server where the person left it, or at the given place. */
export function lastPlaceRoute(serverId: string, place = lastPlaceOf(serverId)) {
  if (serverId === 'dms') return { to: '/channels/dms' } as const
  const params = { sid: serverId }
  if (!place) return { to: '/channels/$sid', params } as const
  if (isServerPage(place)) return { to: `/channels/$sid/${place}`, params } as const
  return { to: '/channels/$sid/$cid', params: { ...params, cid: place } } as const
}

const known = () => (places ??= read())

function read(): Map<string, string> {
  const stored = storedPlaces.safeParse(parseJson(readStored(STORED_UNDER) ?? '')).data ?? {}
  return new Map(Object.entries(stored).filter(([serverId, place]) => serverId && place))
}

const save = () => store(STORED_UNDER, JSON.stringify(Object.fromEntries(known())))
