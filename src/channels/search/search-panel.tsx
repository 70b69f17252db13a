import { type ReactNode, useEffect, useMemo, useState } from 'react'
import { tell } from '#kit/collections/announcer.ts'
import type { MessageHit } from '#modules/search/data.ts'
import { parseSearchQuery } from '#modules/search/search-query.ts'
import { useMemberLook } from '#src/people/looks/member-look.ts'
import { useWorkerAuthor } from '#src/people/looks/worker-author.tsx'
import { placeLocalId } from '#src/places/directory/place-id.ts'
import { spokenAuthor } from '../side-panels/message-card.tsx'
import { toCardRow, toMessageRow, toResultsPage, toThreadRow } from './search-hits.ts'
import { SearchResults, statusText } from './search-results.tsx'
import { type SearchKind, useSearchPage } from './use-search-page.ts'

/** Where in the results the person is. Whoever shows the panel keeps it. */
export type SearchPaging = {
  /** From 0. */
  readonly number: number
  readonly cursor?: string
  /** How many there are, as the page before has said. */
  readonly pages?: number
  /** The hit that was opened last. */
  readonly picked?: string
}
export type FoundMessage = {
  readonly id: string
  readonly channelId: string
  readonly at: number
  readonly thread?: { readonly id: string; readonly parentId: string }
}
export type FoundCard = { readonly id: string; readonly projectId: string; readonly key: string }
type FoundThread = { readonly id: string; readonly projectId: string }

type SearchPanelProps = {
  /** The server, or `dm:<id>`. */
  readonly room: string
  readonly query: string
  readonly paging: SearchPaging
  /** The search field, where the panel covers the one in the header. */
  readonly box?: ReactNode
  readonly onPaging: (paging: SearchPaging) => void
  readonly onJump: (message: FoundMessage) => void
  readonly onJumpCard: (card: FoundCard) => void
  readonly onJumpThread: (thread: FoundThread) => void
  readonly onClose: () => void
}

/** Searches a server or a direct chat, and shows what it finds. */
export function SearchPanel(props: SearchPanelProps) {
  const { room, query, paging, box, onPaging, onJump, onJumpCard, onJumpThread, onClose } = props
  const isServer = !room.startsWith('dm:')
  const [chosen, setKind] = useState<SearchKind>('message')
  const kind = isServer ? chosen : 'message'
  const placeId = isServer ? `server:${room}` : room
  const { page, failed, retrying, retry } = useSearchPage({ placeId, kind, text: query, cursor: paging.cursor })
  const answer = page === 'none' ? undefined : page
  const authorOf = useHitAuthor()
  const shown = useMemo(() => {
    if (!page || page === 'none') return { results: page, cardResults: page, threadResults: page }
    return {
      results: toResultsPage(page, 'message', toMessageRow(authorOf)),
      cardResults: toResultsPage(page, 'card', toCardRow),
      threadResults: toResultsPage(page, 'thread', toThreadRow),
    }
  }, [page, authorOf])

  const found = { message: shown.results, card: shown.cardResults, thread: shown.threadResults }[kind]
  const status = statusText(found, failed)
  useEffect(() => {
    if (page || failed) tell(status)
  }, [page, failed, status])

  const openMessage = (id: string) => {
    const hit = answer?.hits.find(known => known.kind === 'message' && known.id === id)
    if (hit?.kind !== 'message') return
    const channelId = placeLocalId(hit.placeId)
    const thread = hit.thread && { id: hit.thread.id, parentId: channelId }
    onJump({ id, channelId, at: Date.parse(hit.at), ...(thread && { thread }) })
  }
  return (
    <SearchResults
      {...shown}
      kind={kind}
      onKindChange={
        isServer
          ? next => {
              setKind(next)
              onPaging({ number: 0 })
            }
          : undefined
      }
      words={answer?.words ?? parseSearchQuery(query).text.split(' ').filter(Boolean)}
      picked={paging.picked}
      box={box}
      failed={failed}
      retrying={retrying}
      onRetry={retry}
      onJump={openMessage}
      onJumpCard={({ id, projectId, key }) => onJumpCard({ id, projectId, key })}
      onJumpThread={({ id, projectId }) => onJumpThread({ id, projectId })}
      turningTo={page || failed ? undefined : { page: paging.number, pages: paging.pages }}
      onPage={number => {
        if (!answer) return
        const { next, previous, pages } = answer
        onPaging({ number, cursor: number > paging.number ? next : previous, pages })
      }}
      onClose={onClose}
    />
  )
}

function useHitAuthor() {
  const memberLook = useMemberLook()
  const workerLook = useWorkerAuthor()
  return useMemo(
    () =>
      ({ author: { kind, id }, authorName, title, thread }: MessageHit) => {
        if (kind !== 'bot') return memberLook(id, authorName)
        const look = workerLook(id) ?? { name: authorName, bot: true, seed: id }
        return spokenAuthor(look, { thread: thread?.name, channel: title })
      },
    [memberLook, workerLook],
  )
}
