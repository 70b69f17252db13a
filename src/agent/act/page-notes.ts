import { agentRegistry } from '../components/registry.ts'
import type { ShownComponent } from '../components/shown-component.ts'

/** A component as it was, since it may be gone or called otherwise by now. */
export type Noted = {
  readonly component: string
  readonly label: string | undefined
  readonly row: string | undefined
  readonly state: object
}

/** The page before a step or a call, to compare it with what it is afterwards. */
export type PageNotes = {
  /** The state of every component by the id of its instance, shown or not. */
  readonly states: Map<string, object>
  /** What was shown, by its ref. */
  readonly shown: ReadonlyMap<string, Noted>
}

export function notePage(shown: readonly ShownComponent[]): PageNotes {
  const states = new Map<string, object>()
  for (const { id, instance } of agentRegistry.entries()) {
    const state = instance.deref()?.get()
    if (state) states.set(id, state)
  }
  return { states, shown: new Map(shown.map(component => [component.entry.ref, noted(component)])) }
}

function noted({ entry, instance }: ShownComponent): Noted {
  const { component, label, row } = entry
  return { component, label, row, state: instance.get() }
}
