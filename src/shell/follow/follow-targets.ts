import type { FollowTarget } from '#src/agent/following/following.ts'
import { shownName } from '#src/people/looks/chat-person.ts'
import type { WorkspaceState } from '../workspace/workspace-state.ts'

type Here = Pick<WorkspaceState, 'me' | 'people' | 'room' | 'isBlocked'>

/** Who is in the open place and can be followed: people who are there by now, and its bots. */
export function followTargets({ me, people, room, isBlocked }: Here): readonly FollowTarget[] {
  const isThere = (id: string) => id !== me.id && !isBlocked(id) && room?.online.includes(id)
  return [
    ...people
      .filter(({ id }) => isThere(id))
      .map(person => ({ kind: 'user' as const, id: person.id, name: shownName(person) })),
    ...(room?.bots ?? []).map(({ id, name }) => ({ kind: 'bot' as const, id, name })),
  ]
}
