import { useEffect, useState } from 'react'
import { withSignal } from '#frontend/live/module-client.ts'
import { search } from '#modules/search/contract.ts'
import type { Hit, Page } from '#modules/search/data.ts'
import { callContract, RpcError, useKeepTrying } from '#src/backend/backend.ts'
import { useModulesConnection } from '#src/backend/modules/modules-live.tsx'
import { ownTimeZone } from '#src/lib/time/date-format.ts'
import { useTopicNews } from '#src/places/directory/use-topic-news.ts'

const PAGE_SIZE = 25

export type SearchKind = Extract<Hit['kind'], 'message' | 'card' | 'thread'>
type Asked = {
  readonly placeId: string
  readonly kind: SearchKind
  readonly text: string
  readonly cursor?: string
}
type Answer = { readonly key: string; readonly tries: number; readonly page?: Page | 'none' }

/** A page of what a search finds; `none` where the person can't search. What fails is asked for again. */
export function useSearchPage({ placeId, kind, text, cursor }: Asked) {
  const { client } = useModulesConnection()
  const [tries, setTries] = useState(0)
  const [answer, setAnswer] = useState<Answer>()
  const key = JSON.stringify([placeId, kind, text, cursor])

  useEffect(() => {
    const leaving = new AbortController()
    const { signal } = leaving
    const take = (page?: Page | 'none') => {
      if (!signal.aborted) setAnswer({ key, tries, page })
    }
    const namesDays = /\b(before|after|during):/i.test(text)
    const asked = {
      placeId,
      kind,
      text,
      limit: PAGE_SIZE,
      ...(cursor !== undefined && { cursor }),
      ...(namesDays && { timeZone: ownTimeZone() }),
    }
    callContract(withSignal(client, signal), search, 'search', asked).then(take, (error: unknown) =>
      take(error instanceof RpcError && error.status === 404 ? 'none' : undefined),
    )
    return () => leaving.abort()
  }, [client, key, tries, placeId, kind, text, cursor])

  // What was found may lie in a place that the person no longer sees.
  const [, serverId] = /^server:(.+)$/s.exec(placeId) ?? []
  const topics = serverId ? [`scopes:${placeId}:capabilities`, `servers:${serverId}:members`] : []
  useTopicNews(topics, ['granted', 'revoked', 'roleChanged'], (_, live) => {
    if (live) setTries(count => count + 1)
  })

  const own = answer?.key === key ? answer : undefined
  const failed = own !== undefined && own.page === undefined
  const retrying = failed && own.tries !== tries
  const retry = () => {
    if (!retrying) setTries(count => count + 1)
  }
  useKeepTrying(failed, retry)
  return { page: own?.page, failed, retrying, retry }
}
