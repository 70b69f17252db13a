import { infrastructure } from '#modules/infrastructure/contract.ts'
import { callContract } from '#frontend/live/contract-call.ts'
import type { ModuleClient } from '#frontend/live/module-client.ts'
import { flushDrafts, getRemembered, remember } from '#src/host/remembered.ts'
import { errorCodeOf } from '#src/lib/error-code.ts'
import { errorText } from '#src/lib/error-text.ts'
import { sameJson } from '#src/records/same-json.ts'
import { type DesignDraft, hasUnsavedChanges, parseDesignDraft, storedDesignDraft } from '../design/design-draft.ts'
import type { DesignGraph } from '../design/design-graph.ts'
import { designIssues } from '../design/design-issues.ts'
import {
  type DesignRecord,
  evidenceReference,
  normalizeInfrastructureRecord,
  reconciledDraft,
} from '../design/design-record.ts'
import { updateDesignDraft } from '../design/draft-changes.ts'
import { designDraftKey } from './draft-store.ts'

type SharePort = {
  /** The stored draft's text; empty without one. */
  readonly read: () => string
  readonly write: (text: string) => void
  readonly save: (design: { readonly graph: DesignGraph; readonly version: number }) => Promise<DesignRecord>
  readonly load: () => Promise<DesignRecord>
}

const ENDING = ' Chat will use the saved design. Your canvas edits are kept.'

/** Saves the draft before the project's chat works on the design. Gives a warning when it couldn't. */
export async function shareDesignDraft(port: SharePort): Promise<string | undefined> {
  const problem = await share(port)
  return problem && problem + ENDING
}

async function share({ read, write, save, load }: SharePort): Promise<string | undefined> {
  const text = read()
  if (!text) return undefined
  const stored = parseDesignDraft(text)
  if (!stored) return 'Your canvas draft could not be read.'
  if (!hasUnsavedChanges(stored)) return undefined
  const [issue] = designIssues(stored.graph)
  if (issue) return issue.message

  const known = await load().catch(() => undefined)
  if (known?.unreadable) return 'Your latest canvas edits could not be shared.'
  // A connection whose resources changed isn't confirmed any more.
  const reconciled = (draft: DesignDraft) => (known ? reconciledDraft(draft, evidenceReference(known)) : draft)
  const draft = reconciled(stored)
  const { graph, revision: version } = draft
  let saved: DesignRecord
  try {
    saved = await save({ graph, version })
  } catch (error) {
    const isLate = errorCodeOf(error) === 'CONFLICT' || /newer design/i.test(errorText(error, ''))
    if (!isLate) return 'Your latest canvas edits could not be shared.'
    const newer = await load().catch(() => undefined)
    if (!newer || newer.version <= version || !sameJson(newer.graph, graph)) {
      return 'A newer design was saved, so your canvas edits were not shared.'
    }
    saved = newer
  }
  if (saved.unreadable) return 'Your latest canvas edits could not be shared.'

  const later = parseDesignDraft(read())
  if (!later || later.revision > saved.version) return 'Your canvas changed while the design was being shared.'
  const current = reconciled(later)
  const next = updateDesignDraft(current, { type: 'persisted', base: draft, submitted: graph, result: saved })
  write(storedDesignDraft(next))
  return sameJson(current.graph, graph) ? undefined : 'Edits made while sending were not included.'
}

/** The same for a project's stored draft. */
export function syncDesignDraft(client: ModuleClient, groupId: string, viewerId: string | undefined) {
  const key = designDraftKey(viewerId, groupId)
  return shareDesignDraft({
    read: () => getRemembered(key),
    write(text) {
      remember(key, text)
      flushDrafts()
    },
    save: async ({ graph, version }) =>
      normalizeInfrastructureRecord(
        await callContract(client, infrastructure, 'save', { placeId: groupId, graph, version }),
        { canEdit: true },
      ),
    load: () => readDesign(client, groupId),
  })
}

export const readDesign = async (client: ModuleClient, placeId: string): Promise<DesignRecord> =>
  normalizeInfrastructureRecord(await callContract(client, infrastructure, 'get', { placeId }), { canEdit: true })
