import { isRecord } from '#core/json-schema.ts'
import type { Write } from '#src/outbox/stored-writes.ts'

const PLACES = ['placeId', 'projectId', 'serverId', 'channelId', 'scopeId']

/**
 * What a write touches: the rows that it changes and the records that it names, else its place. What names neither is
 * about the person themselves.
 */
export function thingsOfWrite({ keys, metadata }: Pick<Write, 'keys' | 'metadata'>): string[] {
  const input = isRecord(metadata) && isRecord(metadata.input) ? metadata.input : {}
  const named = (isWanted: (field: string) => boolean) =>
    Object.entries(input).flatMap(([field, value]) => (isWanted(field) ? [value].flat() : []))
  const places = named(field => PLACES.includes(field))
  const records = named(field => /^ids?$|Ids?$/.test(field) && !PLACES.includes(field))
  const rows = keys.map(key => key.slice(key.indexOf('/') + 1))
  const things = [...rows, ...(records.length > 0 ? records : places)].filter(thing => typeof thing === 'string')
  return things.length > 0 ? things : ['']
}
