import { useMemo } from 'react'
import type { NotifyPref } from '#modules/account/data.ts'
import { accountRecords } from '#modules/account/records.ts'
import { currentProfileId, useNow } from '#src/backend/backend.ts'
import { useRecordsView } from '#src/records/records-binding.tsx'

export type NotifyLevel = NotifyPref['level']

export type NotifyPrefs = {
  /** By target: when mutes end, in milliseconds, and levels. Nothing while they are read. */
  readonly all?: {
    readonly muted: ReadonlyMap<string, number>
    readonly levels: ReadonlyMap<string, NotifyLevel>
  }
  readonly muted: (target: string | undefined) => boolean
  readonly until: (target: string) => number | undefined
  /** A channel without a level of its own has that of its server. */
  readonly level: (target: string, parent?: string) => NotifyLevel
}

/** How soon an ended mute shows. */
const CLOCK_MS = 30_000

/** What the signed-in person wants to hear of. Targets are servers, channels, threads and direct chats by their bare ids. */
export function useNotifyPrefs(): NotifyPrefs {
  const id = currentProfileId()
  const { data } = useRecordsView(accountRecords, 'getNotifyPrefs', id === undefined ? undefined : { id })
  const all = useMemo(
    () =>
      data && {
        muted: new Map(
          Object.entries(data.muted)
            .map(([target, end]) => [target, Date.parse(end)] as const)
            .filter(([, end]) => !Number.isNaN(end)),
        ),
        levels: new Map(Object.entries(data.levels)),
      },
    [data],
  )
  const clock = useNow(CLOCK_MS, all !== undefined && all.muted.size > 0)
  return useMemo((): NotifyPrefs => {
    const until = (target: string) => all?.muted.get(target)
    return {
      all,
      until,
      // The clock stands still while nothing is muted.
      muted: (target = '') => (until(target) ?? 0) > Math.max(clock, Date.now() - CLOCK_MS),
      level: (target, parent = '') => all?.levels.get(target) ?? all?.levels.get(parent) ?? 'all',
    }
  }, [all, clock])
}
