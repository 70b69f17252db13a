import { SearchBox } from '#src/channels/search/search-box.tsx'
import { type FoundCard, type FoundMessage, SearchPanel } from '#src/channels/search/search-panel.tsx'
import { threadPath } from '#src/navigation/thread-paths.ts'
import type { WorkspaceState } from './workspace-state.ts'

type Shown = { readonly workspace: WorkspaceState }

/** What was found in the open place, beside its conversation or over it. */
export function SearchScreen({ workspace }: Shown) {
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

/** The field that searches the open server or chat. */
export function MessageSearch({ workspace, initial }: Shown & { readonly initial?: string }) {
  const { sid, cid, openRoom: room, search, setSearch, people, server } = workspace
  if (room === undefined) return null
  return (
    <SearchBox
      key={`${sid}/${cid}`}
      placeholder="Search"
      open={search !== null && !search.shut}
      away={search?.shut}
      initial={initial}
      people={people.map(({ name }) => name)}
      channels={server?.channels.flatMap(({ name, type }) => (type === 'voice' ? [] : [name]))}
      onSearch={query => setSearch({ room, query })}
      onReopen={() => search && setSearch(search)}
    />
  )
}
