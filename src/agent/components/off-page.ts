import { valueAt } from '#kit/core/state/store.ts'
import { perSession } from '#src/lib/session-scope.ts'
import { controlledKeys } from './component-state.ts'
import type { AgentEntry } from './shown-component.ts'

/** The last state of a component that has left the page, or is behind something closed. */
export type OffPageRecord = {
  readonly ref: string
  readonly component: string
  readonly offPage: true
  readonly actions: readonly []
  readonly label?: string
  readonly row?: string
  readonly [key: string]: unknown
}
type Noted = { readonly record: OffPageRecord; readonly sections: readonly string[]; readonly listed: number }

const MAX_RECORDS = 50

export function createOffPageRecords() {
  const noted = perSession(() => new Map<string, Noted>())
  return {
    /** Only what had a value is worth to be remembered. */
    note: ({ ref, component, declaration, label, row, sections, listed }: AgentEntry, state: object) => {
      const keys = controlledKeys(declaration, state).filter(key => key !== 'open')
      if (keys.length === 0 || noted().has(ref)) return
      const values = keys.flatMap(key => {
        const value = valueAt(state, key) ?? null
        return key === 'value' || value !== '' ? [[key, value] as const] : []
      })
      const names = { ...(label && { label }), ...(row && { row }) }
      const record: OffPageRecord = {
        ref,
        component,
        offPage: true,
        actions: [],
        ...names,
        ...Object.fromEntries(values),
      }
      noted().set(ref, { record, sections, listed })
      const [oldest] = noted().keys()
      if (noted().size > MAX_RECORDS && oldest !== undefined) noted().delete(oldest)
    },
    get: (ref: string): OffPageRecord | undefined => noted().get(ref)?.record,
    sectionsOf: (ref: string): readonly string[] => noted().get(ref)?.sections ?? [],
    drop: (ref: string) => void noted().delete(ref),
    /** By their last place on the page. */
    list: (): readonly OffPageRecord[] =>
      [...noted().values()]
        .toSorted((a, b) => a.listed - b.listed || numberOf(a.record) - numberOf(b.record))
        .map(({ record }) => record),
  }
}

const numberOf = ({ ref }: OffPageRecord) => Number(ref.slice(1))
