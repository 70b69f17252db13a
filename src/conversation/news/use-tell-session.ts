import { use, useMemo } from 'react'
import { useMemberLook } from '#src/people/looks/member-look.ts'
import { SessionAuthorContext } from '../session-pane/session-contexts.ts'
import { foldSessionRows } from '../session/fold-session-rows.ts'
import type { SessionItem } from '../session/session-items.ts'
import type { SessionRow } from '../session/session-row.ts'
import { isSessionBusy } from '../session/session-state.ts'
import type { Session } from '../session/use-session.ts'
import { repliedText, SENT, spokenText } from './row-news.ts'
import { type News, useTellNews } from './tell-news.ts'

/** Tells what arrives in a working session: of an answer when the worker has ended. */
export function useTellSession(
  { items, before }: Pick<Session, 'items' | 'before'>,
  viewerId: string,
  by?: string,
): void {
  const author = use(SessionAuthorContext)?.name ?? by
  const look = useMemberLook()
  const known = useMemo(() => before && new Set(endedRows(before).map(({ key }) => key)), [before])
  const news = useMemo(() => {
    if (!known) return []
    const names = { viewerId, author, nameOf: (id: string) => look(id, 'Someone').name }
    return endedRows(items).flatMap(row => (known.has(row.key) ? [] : (newsOf(row, names) ?? [])))
  }, [items, known, viewerId, author, look])
  useTellNews(news)
}

const endedRows = (items: readonly SessionItem[]): readonly SessionRow[] =>
  foldSessionRows(items).slice(0, isSessionBusy(items) ? -1 : undefined)

type Names = { readonly viewerId: string; readonly author?: string; readonly nameOf: (id: string) => string }

function newsOf(row: SessionRow, { viewerId, author, nameOf }: Names): News | undefined {
  const { key } = row
  switch (row.kind) {
    case 'reply':
      return author === undefined ? undefined : { key, words: () => repliedText(author, row.text) }
    case 'person':
      if (row.failed) return { key: `${key} failed`, words: () => 'This message didn’t go through.', is: 'own' }
      if (row.by === viewerId) return { key, words: () => SENT, is: 'own' }
      return { key, words: () => `${nameOf(row.by)}: ${spokenText(row.text)}` }
    case 'wake':
      return { key, words: () => row.line }
    case 'problem':
      return { key, words: () => 'This thread’s run stopped with a problem.' }
  }
}
