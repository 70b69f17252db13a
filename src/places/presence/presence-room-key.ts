/** What somebody looks at. The first that is set names the room. */
export type PresencePlace = {
  /** Ids of servers. */
  readonly board?: string
  readonly changes?: string
  readonly health?: string
  /** Of a direct chat. */
  readonly dm?: string
  readonly project?: string
  readonly thread?: string
  /** Of a project, such as "tickets". */
  readonly page?: string
  readonly channel?: string
}

/** The room in which people who look at the same place see each other's pointers. */
export function presenceRoomKey(place: PresencePlace): string | undefined {
  const { board, changes, health, dm, project, thread, page, channel } = place
  if (board) return `board:${board}`
  if (changes) return `changes:${changes}`
  if (health) return `health:${health}`
  if (dm) return `dm:${dm}`
  if (project) return thread ? `project:${project}:thread:${thread}` : page && `project:${project}:${page}`
  return channel && `channel:${channel}`
}
