import type { Contract } from '#core/contract.ts'
import type { RecordsSpec } from '#core/records-spec.ts'
import type { Stop } from '#src/lib/listeners.ts'
import { createRecords, type Records } from './create-records.ts'
import { warnOfRefusal, type RecordsOptions } from './records-options.ts'

/** One instance for each records spec, made when it is first asked for. */
export type RecordsCache = {
  recordsOf<C extends Contract, S>(spec: RecordsSpec<C, S>): Records<C, S>
  /** Changes who hears of refusals, also for the instances that are there. */
  reportTo(onRefused?: RecordsOptions['onRefused']): void
  /** The instances end when nobody holds the cache any more. */
  hold(): Stop
}

export function createRecordsCache(options: Omit<RecordsOptions, 'onRefused'>): RecordsCache {
  const instances = new Map<RecordsSpec, Records>()
  let report = warnOfRefusal
  let holders = 0

  function recordsOf<C extends Contract, S>(spec: RecordsSpec<C, S>): Records<C, S>
  function recordsOf(spec: RecordsSpec): Records {
    const known = instances.get(spec)
    if (known) return known
    const records = createRecords(spec, { ...options, onRefused: refusal => report(refusal) })
    instances.set(spec, records)
    return records
  }

  return {
    recordsOf,
    reportTo(onRefused = warnOfRefusal) {
      report = onRefused
    },
    hold() {
      holders++
      return () => {
        holders--
        // At the end of the turn, since React may let go and hold again within one.
        queueMicrotask(() => {
          if (holders > 0) return
          for (const { dispose } of instances.values()) dispose()
          instances.clear()
        })
      }
    },
  }
}
