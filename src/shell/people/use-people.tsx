import type { WorkspaceState } from '../workspace/workspace-state.ts'
import type { PeopleProps } from './people-props.ts'
import { peopleRows } from './people-rows.ts'

/** Who is in the open place, and what can be done about it. */
export function usePeople(workspace: WorkspaceState): PeopleProps {
  const { me, people, room } = workspace
  return {
    members: peopleRows({
      me,
      people,
      room: room ?? undefined,
      personCard: () => undefined,
      botCard: () => undefined,
    }),
  }
}
