import { expect, test } from 'vitest'
import { flushSync } from 'react-dom'
import { render } from '#src/lib/testing/render.tsx'
import { useSearch } from './use-search.ts'
import type { OpenThread } from './workspace-state.ts'

type Search = ReturnType<typeof useSearch>

function openWorkspace() {
  let latest: Search | undefined
  type WorkspaceProps = { readonly place: string; readonly covered?: boolean; readonly thread?: OpenThread }
  function Workspace({ place, covered = false, thread }: WorkspaceProps) {
    latest = useSearch(place, covered, thread ?? null)
    return null
  }
  const { rerender } = render(<Workspace place="s1/c1" />)
  const now = () => {
    if (!latest) throw new Error('Nothing was drawn.')
    return latest
  }
  return {
    act: (change: (search: Search) => void) => flushSync(() => change(now())),
    go: (place: string, covered?: boolean) => rerender(<Workspace place={place} covered={covered} />),
    openThread: (thread: OpenThread) => rerender(<Workspace place="s1/c1" thread={thread} />),
    shown: () => {
      const { search } = now()
      return search && [search.query, search.paging.number, search.shut]
    },
  }
}
const launch = { room: 's1', query: 'launch' }

test('a search shuts when the person leaves its place, and is opened again where it was', () => {
  const { act, go, shown } = openWorkspace()
  act(({ setSearch }) => setSearch(launch))
  act(({ setSearchPaging }) => setSearchPaging({ number: 2 }))
  go('s1/c2')
  expect(shown()).toBeNull()
  go('s1/c1')
  expect(shown()).toEqual(['launch', 2, true])
  act(({ setSearch }) => setSearch(launch))
  expect(shown()).toEqual(['launch', 2, false])
  go('s1/c1', true)
  expect(shown()).toEqual(['launch', 2, true])
})

test('the results come along to the place of the one that was opened', () => {
  const { act, go, shown } = openWorkspace()
  act(({ setSearch }) => setSearch(launch))
  act(({ setSearch, followSearch }) => {
    setSearch(null) // going somewhere shuts it
    followSearch({ place: 's1/c2', picked: 'm1', shut: false })
  })
  expect(shown()).toBeNull()
  go('s1/c2')
  expect(shown()).toEqual(['launch', 0, false])
  go('s1/c1')
  go('s1/c2')
  expect(shown()).toEqual(['launch', 0, true])
})

test('a thread that is opened takes the place of the results, which can be opened over it', () => {
  const { act, openThread, shown } = openWorkspace()
  const thread = { channelId: 'c1', threadId: 't1' }
  act(({ setSearch }) => setSearch(launch))
  openThread(thread)
  expect(shown()).toEqual(['launch', 0, true])
  act(({ setSearch }) => setSearch(launch))
  openThread(thread)
  expect(shown()).toEqual(['launch', 0, false])
  openThread({ ...thread })
  expect(shown()).toEqual(['launch', 0, true])
})
