import { useState } from 'react'
import { server } from '#modules/server/contract.ts'
import type { AuditEntry } from '#modules/server/data.ts'
import { serverRecords } from '#modules/server/records.ts'
import { callContract, toastFailure } from '#src/backend/backend.ts'
import { useModulesConnection } from '#src/backend/modules/modules-live.tsx'
import { useNativeView } from '#src/backend/modules/native-view.ts'
import { useBusy } from '#src/forms/use-busy.ts'
import type { AuditKind } from './audit-log-setting.tsx'
import { joinedEntries } from './joined-entries.ts'

const PAGE_SIZE = 50

/** All that is known once older entries were loaded: the first page alone moves on with each new one. */
type Loaded = { readonly entries: readonly AuditEntry[]; readonly next?: string }

/** A server's log, newest first. New entries come by themselves, older ones page by page. */
export function useAuditLog(id: string, filter: { readonly kind?: AuditKind }) {
  const { client } = useModulesConnection()
  const input = { id, limit: PAGE_SIZE, ...filter }
  const asked = `${id} ${filter.kind ?? ''}`
  const first = useNativeView(serverRecords, 'auditLog', input)
  const [state, setState] = useState<{ readonly asked: string; readonly loaded?: Loaded }>({ asked })
  const loaded = state.asked === asked ? state.loaded : undefined
  if (state.asked !== asked) setState({ asked })

  const page = first.data
  const entries = loaded && page ? joinedEntries(page.items, loaded.entries) : page?.items
  if (loaded && page && entries !== loaded.entries)
    setState({ asked, ...(entries && { loaded: { ...loaded, entries } }) })

  const next = loaded ? loaded.next : page?.next
  const [, loadOlder] = useBusy(async (cursor: string) => {
    const reading = callContract(client, server, 'auditLog', { ...input, cursor })
    const older = await toastFailure(reading, "Couldn't load older rows.")
    if (!older) return
    setState(current => {
      if (current.asked !== asked) return current
      const known = current.loaded?.entries ?? page?.items ?? []
      return { asked, loaded: { entries: [...known, ...older.items], next: older.next } }
    })
  })
  return {
    entries: entries ?? page?.items,
    error: first.error,
    refresh: first.refresh,
    loadOlder: next === undefined ? undefined : () => void loadOlder(next),
  }
}
