import type { Server } from '#modules/server/data.ts'
import { serverRecords } from '#modules/server/records.ts'
import { useNativeView } from '#src/backend/modules/native-view.ts'

const MINE = { limit: 100 }

type MyServers = {
  readonly items?: readonly Server[]
  readonly error?: Error
  readonly refresh: () => Promise<void>
}

/** The servers that the signed-in person is in, as they are now. */
export function useMyServers(enabled = true): MyServers {
  const { data, error, refresh } = useNativeView(serverRecords, 'mine', enabled ? MINE : undefined)
  return { items: data?.items, error, refresh }
}
