import { z } from '#core/zod.ts'
import type { Stop } from '#src/lib/listeners.ts'
import type { Write } from '#src/outbox/stored-writes.ts'
import { change } from '../rows/open-changes.ts'
import type { Rows } from '../rows/rows.ts'

const storedChange = z.object({
  rows: z.string(),
  type: z.enum(['insert', 'update', 'delete']),
  key: z.string(),
  set: z.record(z.string(), z.unknown()).optional(),
  unset: z.array(z.string()).optional(),
})

/** Shows what stored writes change, also those of other windows and of earlier pages. Knows them by request id. */
export function createShownWrites(rows: readonly Rows[]) {
  const shown = new Map<string, { readonly write: Write; readonly drop: Stop }>()
  /** Writes that are over may still be in the storage; running commands show their changes themselves. */
  const skipped = new Set<string>()

  const apply = ({ mutations }: Write) => {
    for (const { rows: id, ...rowChange } of mutations.flatMap(stored => storedChange.safeParse(stored).data ?? [])) {
      rows.find(collection => collection.id === id)?.apply(rowChange)
    }
  }
  const end = (requestId: string) => {
    skipped.add(requestId)
    shown.get(requestId)?.drop()
    shown.delete(requestId)
  }

  return {
    show(write: Write) {
      const { idempotencyKey: requestId, mutations } = write
      if (mutations.length === 0 || skipped.has(requestId) || shown.has(requestId)) return
      shown.set(requestId, { write, drop: change(() => apply(write)).drop })
    },
    find: (requestId: string) => shown.get(requestId)?.write,
    /** Takes the change back, for good. */
    end,
    /** Gives the request ids of those. */
    endAll(matches: (write: Write) => boolean = () => true): readonly string[] {
      const ended = [...shown].flatMap(([requestId, { write }]) => (matches(write) ? [requestId] : []))
      ended.forEach(end)
      return ended
    },
  }
}
