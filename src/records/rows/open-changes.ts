import type { Row } from '#core/records-spec.ts'

/** A change of one row, laid over what the backend says about it. Survives JSON. */
export type RowChange = {
  readonly type: 'insert' | 'update' | 'delete'
  readonly key: string
  /** The whole row of an insert, the new values of an update. */
  readonly set?: Row
  /** The fields that an update takes away. */
  readonly unset?: readonly string[]
}

/** One step of an open change, and how its rows take it back. */
export type Step = {
  readonly collection: string
  readonly change: RowChange
  readonly drop: () => void
  /** Tells who follows the changed rows. */
  readonly tell: () => void
}

/** Rows as the page shows them before the backend has confirmed it. */
export type OpenChange = { readonly steps: readonly Step[]; readonly drop: () => void }

let open: Step[] | undefined

/** Runs a function that changes rows, which it sees changed at once. `drop` takes back all that it did. */
export function change(apply: () => void): OpenChange {
  const steps: Step[] = []
  const drop = () => {
    for (const step of steps) step.drop()
    for (const step of steps) step.tell()
  }
  open = steps
  try {
    apply()
  } catch (error) {
    drop()
    throw error
  } finally {
    open = undefined
  }
  for (const step of steps) step.tell()
  return { steps, drop }
}

export function addStep(step: Step) {
  if (!open) throw new Error(`${step.collection}: rows can only be changed inside change()`)
  open.push(step)
}

/** The row with the change on top. An inserted row gives way to the backend's own. */
export function applyChange(row: Row | undefined, { type, set, unset = [] }: RowChange): Row | undefined {
  if (type === 'delete') return undefined
  if (type === 'insert') return row ?? set
  if (!row) return undefined
  const next = { ...row, ...set }
  for (const field of unset) delete next[field]
  return next
}
