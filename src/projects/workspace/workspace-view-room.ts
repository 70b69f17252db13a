import { presenceRoomKey } from '#src/places/presence/presence-room-key.ts'
import type { ViewsState } from './views-state.ts'

type Shown = Pick<ViewsState, 'view' | 'chatId'> & {
  readonly projectId: string
  /** The project's side isn't to be seen. */
  readonly hidden: boolean
  readonly loaded: 'loading' | 'unavailable' | 'ready'
  readonly threadIds: readonly string[]
  /** Whether there is an infrastructure designer. */
  readonly infrastructure: boolean
}

/** Where people meet who look at the same view. */
export function workspaceViewRoom(shown: Shown): string | undefined {
  const { projectId: project, view, hidden, loaded, chatId, threadIds, infrastructure } = shown
  if (hidden || loaded === 'unavailable') return undefined
  if (view === 'chat') {
    return chatId && threadIds.includes(chatId) ? presenceRoomKey({ project, thread: chatId }) : undefined
  }
  if (view === 'infrastructure' && !infrastructure) return undefined
  return view === 'tickets' || loaded === 'ready' ? presenceRoomKey({ project, page: view }) : undefined
}
