import { z } from '#core/zod.ts'
import { createListeners, type Stop } from '#src/lib/listeners.ts'
import { parseJson } from '#src/lib/parse-json.ts'
import { checkedViewSchema } from '../format/view-definition.ts'
import { nodeId } from '../format/view-fields.ts'
import type { GeneratedView } from '../runtime/views-gateway.ts'

export const MOST_RESOURCES = 4
export const MAX_INSTRUCTIONS = 4000

/** What a person asks of a new view, and what came of it so far. */
export type ViewRequestDraft = {
  readonly nodeIds: readonly string[]
  readonly instructions: string
  /** The person went back to the request, and the earlier result is kept. */
  readonly editing?: boolean
  readonly generated?: GeneratedView
  readonly busy: boolean
  readonly error?: string
}

export type ViewRequestDrafts = {
  readonly get: (key: string) => ViewRequestDraft | undefined
  readonly subscribe: (listener: () => void) => Stop
  readonly clear: (key: string) => void
  /** Changes the draft, or the initial one where there is none yet. */
  readonly change: (key: string, initial: ViewRequestDraft, changes: Partial<ViewRequestDraft>) => void
}

const generated = z.object({ view: checkedViewSchema, revision: z.int().min(0) })
const storedDraft = z.tuple([
  z.string(),
  z.object({
    nodeIds: z.array(nodeId).max(MOST_RESOURCES),
    instructions: z.string().max(MAX_INSTRUCTIONS),
    editing: z.boolean().optional(),
    // An older application may have made a view that this one can't read. The request stays.
    generated: generated.optional().catch(undefined),
  }),
])

/** Keeps requests for views in a text, which `write` gets after each change. */
export function createViewRequestDrafts(text: string, write: (text: string) => void): ViewRequestDrafts {
  const changes = createListeners()
  let drafts: ReadonlyMap<string, ViewRequestDraft> = new Map(readDrafts(text))

  const store = (next: ReadonlyMap<string, ViewRequestDraft>) => {
    drafts = next
    write(
      JSON.stringify(
        Array.from(next, ([key, draft]) => [
          key,
          {
            nodeIds: draft.nodeIds,
            instructions: draft.instructions,
            generated: draft.generated,
            editing: draft.editing,
          },
        ]),
      ),
    )
    changes.tell()
  }

  return {
    get: key => drafts.get(key),
    subscribe: changes.add,
    clear: key => store(new Map([...drafts].filter(([other]) => other !== key))),
    change: (key, initial, changed) =>
      store(new Map([...drafts, [key, { ...(drafts.get(key) ?? initial), ...changed }]])),
  }
}

function readDrafts(text: string): readonly (readonly [string, ViewRequestDraft])[] {
  const stored = parseJson(text)
  if (!Array.isArray(stored)) return []
  return stored.flatMap(entry => {
    const { data } = storedDraft.safeParse(entry)
    return data ? [[data[0], { ...data[1], busy: false }] as const] : []
  })
}
