import type { VoiceScopeRoster } from '#modules/voice/data.ts'

/** Somebody in a voice room. Times are milliseconds. */
export type VoiceRoomEntry = {
  readonly id: string
  readonly name: string
  /** When they are gone unless they are heard of again. */
  readonly until: number
  /** Shares a screen. */
  readonly live: boolean
  readonly liveUntil?: number
  /** By a moderator. */
  readonly mute: boolean
  readonly deaf: boolean
  readonly listening: boolean
}

/** Who is in each voice room of a server. */
export const voiceRoomsOf = (roster: VoiceScopeRoster | undefined): ReadonlyMap<string, readonly VoiceRoomEntry[]> =>
  new Map(
    Object.entries(roster?.rooms ?? {}).map(([id, sessions]) => {
      const people = new Map<string, VoiceRoomEntry>()
      for (const entry of sessions.map(toEntry)) {
        const other = people.get(entry.id)
        people.set(entry.id, other ? joined(other, entry) : entry)
      }
      return [id, [...people.values()]]
    }),
  )

/** Somebody with two computers, or one who has connected anew and whose lost session isn't over yet, is there once. */
function joined(one: VoiceRoomEntry, other: VoiceRoomEntry): VoiceRoomEntry {
  const newest = other.until < one.until ? one : other
  if (!one.live && !other.live) return newest
  return { ...newest, live: true, liveUntil: Math.max(one.liveUntil ?? 0, other.liveUntil ?? 0) }
}

const toEntry = (person: VoiceScopeRoster['rooms'][string][number]): VoiceRoomEntry => ({
  id: person.userId,
  name: person.name,
  until: person.until,
  live: person.screenSharing,
  ...(person.screenSharing && { liveUntil: person.until }),
  mute: person.serverMuted,
  deaf: person.serverDeafened,
  listening: person.listening,
})
