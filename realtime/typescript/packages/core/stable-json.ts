import { isRecord } from './json-schema.ts'

/** JSON in which the members of every object stand in the order of their names: equal inputs give equal texts. */
export const stableJson = (value: unknown): string =>
  JSON.stringify(value, (_, member: unknown) => {
    if (!isRecord(member)) return member
    return Object.fromEntries(Object.entries(member).sort(([a], [b]) => (a < b ? -1 : 1)))
  })

/** The id under which a view's answer is stored and shared between windows. */
export const viewId = (module: string, view: string, input: unknown): string => `${module}.${view}:${stableJson(input)}`
