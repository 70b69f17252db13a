import { z } from '#core/zod.ts'
import { count } from '#modules/fields.ts'
import { parseJson } from '#src/lib/parse-json.ts'
import { sameJson } from '#src/records/same-json.ts'
import { type DesignGraph, designGraphSchema, draftGraphSchema, emptyDesignGraph } from './design-graph.ts'

/** Undo reaches back this far. */
export const MAX_HISTORY = 20

export const designDraftSchema = z.object({
  graph: draftGraphSchema,
  // Bots may have saved details that nobody could set here. They are no reason to lose what was edited.
  saved: designGraphSchema,
  history: z.array(draftGraphSchema).max(MAX_HISTORY),
  revision: count,
})

/** Somebody's edits to a project's design. */
export type DesignDraft = {
  readonly graph: DesignGraph
  /** As last saved or loaded. */
  readonly saved: DesignGraph
  /** Earlier graphs, oldest first. */
  readonly history: readonly DesignGraph[]
  /** The record's version that `saved` belongs to. */
  readonly revision: number
}

export const initialDesignDraft: DesignDraft = {
  graph: emptyDesignGraph(),
  saved: emptyDesignGraph(),
  history: [],
  revision: 1,
}

export const hasUnsavedChanges = ({ graph, saved }: Pick<DesignDraft, 'graph' | 'saved'>) => !sameJson(graph, saved)

export const parseDesignDraft = (text: string | undefined): DesignDraft | undefined =>
  text ? designDraftSchema.safeParse(parseJson(text)).data : undefined

/** A draft as it is stored, without what Undo no longer reaches. */
export function storedDesignDraft({ graph, saved, history, revision }: DesignDraft): string {
  const earlier = history.slice(-MAX_HISTORY).map(graphText).join()
  return `{"graph":${graphText(graph)},"saved":${graphText(saved)},"history":[${earlier}],"revision":${revision}}`
}

/** Earlier graphs stay as they are, and so do their texts: a key stroke writes only one anew. */
const graphTexts = new WeakMap<DesignGraph, string>()

function graphText(graph: DesignGraph): string {
  const text = graphTexts.get(graph) ?? JSON.stringify(graph)
  graphTexts.set(graph, text)
  return text
}
