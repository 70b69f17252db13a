import { flushDrafts, getDraft, setDraft } from '#src/host/drafts/drafts.ts'
import { type DesignDraft, MAX_HISTORY, parseDesignDraft } from '../design/design-draft.ts'
import type { DesignGraph } from '../design/design-graph.ts'

export const designDraftKey = (viewerId: string | undefined, groupId: string) =>
  `infrastructure:v1:${viewerId ?? ''}:${groupId}`

/** The last draft that was read or written: a large design isn't checked again for each key stroke. */
let known: { readonly text: string; readonly draft: DesignDraft | undefined } = { text: '', draft: undefined }

export function readDesignDraft(key: string): DesignDraft | undefined {
  const text = getDraft(key)
  if (text !== known.text) known = { text, draft: parseDesignDraft(text) }
  return known.draft
}

/** With `now`, it is also saved at once. */
export function writeDesignDraft(key: string, draft: DesignDraft, now = true): void {
  const kept = { ...draft, history: draft.history.slice(-MAX_HISTORY) }
  const text = textOf(kept)
  known = { text, draft: kept }
  setDraft(key, text)
  if (now) flushDrafts()
}

/** Earlier graphs stay as they are, and so do their texts. */
const graphTexts = new WeakMap<DesignGraph, string>()

function textOf({ graph, saved, history, revision }: DesignDraft): string {
  const graphText = (given: DesignGraph) => {
    const text = graphTexts.get(given) ?? JSON.stringify(given)
    graphTexts.set(given, text)
    return text
  }
  const earlier = history.map(graphText).join()
  return `{"graph":${graphText(graph)},"saved":${graphText(saved)},"history":[${earlier}],"revision":${revision}}`
}
