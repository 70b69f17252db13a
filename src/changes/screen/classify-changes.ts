import type { TrunkChange } from '../record/use-server-trunk.ts'

export type ChangeClasses = {
  readonly attention: readonly TrunkChange[]
  readonly landed: readonly TrunkChange[]
  readonly verified: readonly TrunkChange[]
}

/** Sorts changes by how their verification went, and keeps their order. */
export const classifyChanges = (changes: readonly TrunkChange[]): ChangeClasses => ({
  attention: changes.filter(({ change }) => change.state === 'attention'),
  landed: changes.filter(({ change }) => change.state === 'landed' || change.state === 'reverted'),
  verified: changes.filter(({ change }) => change.state === 'verified'),
})

/** The wanted change, else the newest of those that most need a look. */
export function selectedChange(
  { attention, landed, verified }: ChangeClasses,
  wanted: string | undefined,
): TrunkChange | undefined {
  const all = [...attention, ...landed, ...verified]
  return all.find(({ change }) => change.id === wanted) ?? all[0]
}
