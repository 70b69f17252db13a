import { type FoundCard, type FoundMessage, SearchPanel } from '#src/channels/search/search-panel.tsx'
import { threadPath } from '#src/navigation/thread-paths.ts'
import { MessageSearch } from './message-search.tsx'
import type { WorkspaceState } from './workspace-state.ts'

/** What was found in the open place, beside its conversation or over it. */
export function SearchScreen({ workspace }: { readonly workspace: WorkspaceState }) {
  const { search, setSearch, setSearchPaging, followSearch, openFromInbox, covers, sid, server, navigate } = workspace
  if (!search) return null
  const { room, query, paging } = search

  const openMessage = ({ id, channelId, at, thread }: FoundMessage) => {
    openFromInbox({ room, channelId, ...(thread && { thread: thread.id }), message: { id, at } })
    followSearch({ place: `${sid}/${channelId}`, picked: id, shut: covers || thread !== undefined })
  }
  const openCard = ({ id, projectId }: FoundCard) => {
    if (!server) return navigate(`/modules/projects/${projectId}/board`)
    navigate(`/channels/${server._id}/${projectId}?tab=tickets&card=${encodeURIComponent(id)}`)
    followSearch({ place: `${sid}/${projectId}`, shut: covers })
  }
  return (
    <SearchPanel
      room={room}
      query={query}
      paging={paging}
      box={covers && <MessageSearch workspace={workspace} initial={query} />}
      onPaging={setSearchPaging}
      onJump={openMessage}
      onJumpCard={openCard}
      onJumpThread={({ id }) => {
        setSearch(null)
        navigate(threadPath(id))
      }}
      onClose={() => setSearch(null)}
    />
  )
}
