import { z } from '#core/zod.ts'
import { currentProfileId } from '#src/backend/backend.ts'
import { parseJson } from '#src/lib/parse-json.ts'
import { readStored, store } from '#src/lib/stored-text.ts'
import { isServerPage } from '#src/navigation/place-ref.ts'

/** The computer may have several people. */
const storedUnder = () => `zul:last-place:v1:${currentProfileId() ?? ''}`
const MAX_SERVERS = 64

const storedPlaces = z.record(z.string(), z.string())

/** Where somebody was last in each server, by the key of their places; the server that changed last stands last. */
const places = new Map<string, Map<string, string>>()

export const lastPlaceOf = (serverId: string): string | undefined => known().get(serverId)

/** A channel, or one of the server's own pages. */
export function rememberLastPlace(serverId: string | undefined, place: string | undefined): void {
  if (!serverId || serverId === 'dms' || !place || lastPlaceOf(serverId) === place) return
  const all = known()
  all.delete(serverId)
  all.set(serverId, place)
  for (const oldest of [...all.keys()].slice(0, -MAX_SERVERS)) all.delete(oldest)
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

function known(): Map<string, string> {
  const key = storedUnder()
  const all = places.get(key) ?? read(key)
  places.set(key, all)
  return all
}

function read(key: string): Map<string, string> {
  const stored = storedPlaces.safeParse(parseJson(readStored(key) ?? '')).data ?? {}
  return new Map(Object.entries(stored).filter(([serverId, place]) => serverId && place))
}

const save = () => store(storedUnder(), JSON.stringify(Object.fromEntries(known())))
