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
  new Map(Object.entries(roster?.rooms ?? {}).map(([id, people]) => [id, people.map(toEntry)]))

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
