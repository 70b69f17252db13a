import { sameChangeValue } from '#kit/core/state/change-log.ts'
import { valueAt } from '#kit/core/state/store.ts'
import { checkedKey, isOpen } from '../components/component-state.ts'
import { readableValue } from '../components/record-values.ts'
import { agentRegistry, offPageRecords } from '../components/registry.ts'
import type { AgentEntry, ShownComponent } from '../components/shown-component.ts'
import type { PageNotes } from './page-notes.ts'

type Candidate = {
  readonly ref: string
  readonly label: string | undefined
  readonly component: string
  readonly sections: readonly string[]
  readonly value: unknown
  /** The call had to do with it, so that it is told of in any case. */
  readonly isFirst: boolean
}
type Call = {
  readonly start: PageNotes
  readonly shown: readonly ShownComponent[]
  readonly touched: ReadonlySet<string>
  /** The refs of all that was shown at some time during the call. */
  readonly seen: ReadonlySet<string>
}

const MAX_VALUES = 100

/** Every field's value at the end of a call, by its ref and label: first of those that it changed. */
export function finalValues(call: Call): Readonly<Record<string, unknown>> {
  const candidates = [...shownFields(call), ...offPageFields(call)]
  const known = new Set(candidates.map(({ ref }) => ref))
  candidates.push(...hiddenFields(call).filter(({ ref }) => !known.has(ref)))

  const first = candidates.filter(({ isFirst }) => isFirst)
  const others = candidates.filter(({ isFirst }) => !isFirst)
  const kept = new Set([...first, ...others.slice(0, Math.max(0, MAX_VALUES - first.length))])
  const more = candidates.length - kept.size
  const values = candidates.filter(candidate => kept.has(candidate)).map(one => [nameAmong(one, candidates), one.value])
  return Object.fromEntries(more > 0 ? [...values, ['more', more]] : values) as Readonly<Record<string, unknown>>
}

function nameAmong(candidate: Candidate, all: readonly Candidate[]): string {
  const { ref, label, component, sections } = candidate
  const isShared = all.some(other => other !== candidate && other.label === label)
  const section = isShared ? sections.at(-1) : undefined
  const name = label || component
  return section ? `${ref} ${section} > ${name}` : `${ref} ${name}`
}

function shownFields({ shown, start, touched }: Call): Candidate[] {
  return shown.flatMap(({ entry, instance }) => {
    const state = instance.get()
    const key = isOpen(instance) ? undefined : checkedKey(entry.declaration, state)
    if (!key) return []
    const before = start.states.get(entry.id)
    const isChanged = !before || !sameChangeValue(valueAt(before, key), valueAt(state, key))
    const value = readableValue(entry, instance, key)
    return { ...namesOf(entry), value, isFirst: touched.has(entry.ref) || isChanged }
  })
}

function offPageFields({ touched }: Call): Candidate[] {
  return offPageRecords().flatMap(record => {
    const { ref, label, component } = record
    const sections = agentRegistry.offPage.sectionsOf(ref)
    const key = ['checked', 'value'].find(name => name in record)
    return key ? { ref, label, component, sections, value: record[key], isFirst: touched.has(ref) } : []
  })
}

/** Fields that were shown meanwhile and aren't any more. */
function hiddenFields({ touched, seen }: Call): Candidate[] {
  return Array.from(agentRegistry.entries()).flatMap(entry => {
    const instance = entry.key !== undefined && !entry.isOffLimits && seen.has(entry.ref) && entry.instance.deref()
    const key = instance && checkedKey(entry.declaration, instance.get())
    if (!instance || !key) return []
    return { ...namesOf(entry), value: readableValue(entry, instance, key), isFirst: touched.has(entry.ref) }
  })
}

const namesOf = ({ ref, label, component, sections }: AgentEntry) => ({ ref, label, component, sections })
