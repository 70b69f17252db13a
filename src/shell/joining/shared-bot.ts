import type { BotTemplate } from '#modules/bot/data.ts'

/** What a shared bot's card tells of it. */
export type SharedBot = {
  readonly name: string
  readonly job: string
  readonly face: string
  /** The name of who shared it. */
  readonly by: string
  readonly hasRouting: boolean
  /** The names of what it connects to. */
  readonly connectors: readonly string[]
  readonly routines: readonly { readonly text: string; readonly time: string }[]
}

export const toSharedBot = (template: BotTemplate, by: string): SharedBot => {
  const { name, job, face, routing, connectors, routines } = template
  return {
    name,
    job,
    face,
    by,
    hasRouting: routing !== undefined,
    connectors: connectors.map(known => known.name),
    routines,
  }
}

const MAX_NAMED = 3

/** "Mail, Calendar, Notes and 2 more" */
export function shortList(items: readonly string[]): string {
  const named = items.slice(0, MAX_NAMED).join(', ')
  return items.length > MAX_NAMED ? `${named} and ${items.length - MAX_NAMED} more` : named
}
