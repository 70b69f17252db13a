import { SearchBox } from '#src/channels/search/search-box.tsx'
import { arriveAt } from '#src/host/arrival.ts'
import type { WorkspaceState } from './workspace-state.ts'

type MessageSearchProps = { readonly workspace: WorkspaceState; readonly initial?: string }

/** The field that searches the open server or chat. */
export function MessageSearch({ workspace, initial }: MessageSearchProps) {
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
      onLeave={() => cid && arriveAt(sid === 'dms' ? `dm:${cid}` : cid)}
      onReopen={() => search && setSearch(search)}
    />
  )
}
