import { createContext, use, useEffect, useState } from 'react'
import { tell } from '#kit/collections/announcer.ts'
import { perSession } from '#src/lib/session-scope.ts'

/** Something new in a conversation. */
export type News = {
  readonly key: string
  /** In which it is told. Made only then: whole conversations are asked for their news again and again. */
  readonly words: () => string
  /** The person's own deed is told at once, and what is said to them never only counted. */
  readonly is?: 'own' | 'to them'
}

/** More than so many at once are counted. */
const MAX_TOLD = 3
/** Time to listen before the next ones. */
const PAUSE_MS = 2000

/** A pane that stays on the page while something else shows has nothing to tell. */
export const IsPaneShownContext = createContext(true)

/** Tells those who don't see it what arrives in a conversation: each news once, wherever they are reading. */
export function useTellNews(news: readonly News[]): void {
  const [told] = useState(() => new Set<string>())
  const isShown = use(IsPaneShownContext)
  useEffect(() => {
    const due = news.filter(({ key }) => !told.has(key) && told.add(key))
    if (isShown) tellNews(due)
  }, [news, told, isShown])
}

const waiting = perSession((): News[] => [])
let pause: ReturnType<typeof setTimeout> | undefined

function tellNews(news: readonly News[]) {
  for (const one of news) {
    if (one.is === 'own') tell(one.words())
    else waiting().push(one)
  }
  if (pause === undefined) tellWaiting()
}

function tellWaiting() {
  pause = waiting().length > 0 ? setTimeout(tellWaiting, PAUSE_MS) : undefined
  for (const text of textsOf(waiting().splice(0))) tell(text)
}

/** What is told of news that wait together. */
export function textsOf(news: readonly News[]): readonly string[] {
  const isMany = news.length > MAX_TOLD
  const told = isMany ? news.filter(({ is }) => is === 'to them').slice(-MAX_TOLD) : news
  return [...(isMany ? [`${news.length} new messages`] : []), ...told.map(({ words }) => words())]
}
