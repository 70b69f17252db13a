import type { Server } from '#modules/server/data.ts'
import { serverRecords } from '#modules/server/records.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { type Pages, usePages } from './follow-views.ts'

const MINE = { limit: 100 }

/** The servers that the signed-in person is in, as they are now. */
export function useMyServers(enabled = true): Pages<Server> {
  const { views } = useRecords(serverRecords)
  return usePages(views.mine, enabled ? MINE : undefined)
}
