import { sameChangeValue } from '#kit/core/state/change-log.ts'
import { valueAt } from '#kit/core/state/store.ts'
import { controlledKeys } from '../components/component-state.ts'
import { readableValue } from '../components/record-values.ts'
import { agentRegistry } from '../components/registry.ts'
import type { ShownComponent } from '../components/shown-component.ts'
import type { Noted, PageNotes } from './page-notes.ts'

/** What is different on the page after a step. */
export type StepChange = {
  readonly component: string
  readonly label?: string
  readonly key: string
  readonly value: unknown
}

const MAX_GONE = 10
const ROW_LENGTH = 80

/** The state keys and row texts that changed, with what has closed and what became of the step's own component. */
export function stepChanges(before: PageNotes, shown: readonly ShownComponent[], own: string): readonly StepChange[] {
  return [
    ...shown.flatMap(component => changesOf(before, component)),
    ...goneSince(before, shown).flatMap(([ref, noted]) => {
      const isClosed = valueAt(noted.state, 'open') === true
      return [...(isClosed ? [change(noted, 'open', false)] : []), ...(ref === own ? lastChanges(ref, noted) : [])]
    }),
  ]
}

/** What isn't shown any more, named as far as it was known. */
export function goneComponents(before: PageNotes, shown: readonly ShownComponent[]): readonly string[] {
  const gone = goneSince(before, shown)
  if (gone.length > MAX_GONE) {
    return [...gone.slice(0, MAX_GONE).map(([ref]) => ref), `and ${gone.length - MAX_GONE} more`]
  }
  return gone.map(([ref, { label, row }]) => {
    const names = [label, row?.slice(0, ROW_LENGTH)].filter(Boolean).join(', ')
    return names ? `${ref} ${names}` : ref
  })
}

function goneSince(
  { shown: before }: PageNotes,
  shown: readonly ShownComponent[],
): readonly (readonly [string, Noted])[] {
  const left = new Set(shown.map(({ entry }) => entry.ref))
  return [...before].filter(([ref]) => !left.has(ref))
}

function changesOf(before: PageNotes, { entry, instance }: ShownComponent): readonly StepChange[] {
  const earlier = before.states.get(entry.id)
  if (!earlier) return []
  const state = instance.get()
  const changed = controlledKeys(entry.declaration, state).filter(
    key => !sameChangeValue(valueAt(state, key), valueAt(earlier, key)),
  )
  const changes = changed.map(key => change(entry, key, readableValue(entry, instance, key)))
  const noted = before.shown.get(entry.ref)
  return noted && noted.row !== entry.row ? [...changes, change(entry, 'row', entry.row ?? null)] : changes
}

/** What a component held as it left the page, where that differs from before. */
function lastChanges(ref: string, noted: Noted): readonly StepChange[] {
  const record = agentRegistry.offPage.get(ref) ?? {}
  const keys = Object.keys(record).filter(key => key in noted.state)
  const changed = keys.filter(key => !sameChangeValue(valueAt(record, key), valueAt(noted.state, key) ?? null))
  return changed.map(key => change(noted, key, valueAt(record, key)))
}

const change = ({ component, label }: Pick<Noted, 'component' | 'label'>, key: string, value: unknown): StepChange => ({
  component,
  ...(label && { label }),
  key,
  value,
})
