import type { SlotSpec, SlotSpecs } from './declaration.ts'

/** A slot as all parts of a component share it. */
export type DeclaredSlot = {
  readonly spec: SlotSpec
  /** The `data-slot` of its parts. */
  readonly name: string
  /** The events that its parts handle. */
  readonly eventTypes: readonly string[]
  /** What the attributes of its parts turned out to hold. */
  hides: boolean
  makesIds: boolean
}
export type DeclaredSlots = ReadonlyMap<string, DeclaredSlot>

export const declareSlots = (component: string, slots: SlotSpecs): DeclaredSlots =>
  new Map(Object.entries(slots).map(([slot, spec]) => [slot, declareSlot(component, slot, spec)]))

function declareSlot(component: string, slot: string, spec: SlotSpec): DeclaredSlot {
  const types = new Set(Object.keys(spec.on ?? {}))
  if (spec.press) types.add('click')
  return {
    spec,
    name: slot === 'root' ? component : `${component}-${slot}`,
    eventTypes: [...types],
    hides: false,
    makesIds: false,
  }
}
