import { currentProfileId } from '#src/backend/backend.ts'
import { setDraft } from '#src/host/drafts/drafts.ts'
import { showLostDrafts } from '#src/host/drafts/lost-drafts.ts'
import type { Stop } from '#src/lib/listeners.ts'
import { onSessionEnd, sessionStore } from '#src/lib/session-scope.ts'
import { readStored, removeStored, store, storedUnder } from '#src/lib/stored-text.ts'

/** The local copy of a document, by the ids of its project and its own. */
type Doc = { readonly projectId: string; readonly id: string }

const prefix = () => `unsent-doc:${currentProfileId() ?? ''}:`
const keyOf = ({ projectId, id }: Doc) => `${prefix()}${encodeURIComponent(projectId)}:${encodeURIComponent(id)}`

/** Documents whose last words the service lacks, and that aren't open any more. */
export const unsentDocs = sessionStore<readonly Doc[]>([])

/** Remembers over restarts whether a document holds words that the service lacks. */
export function noteUnsentDoc(doc: Doc, isUnsent: boolean): void {
  const isNoted = readStored(keyOf(doc)) !== null
  if (isUnsent && !isNoted) store(keyOf(doc), '')
  if (!isUnsent && isNoted) removeStored(keyOf(doc))
}

/** Looks for them after a start, and when a document was closed. */
export const findUnsentDocs = (): void =>
  unsentDocs.set(
    storedUnder(prefix()).map(key => {
      const [projectId = '', id = ''] = key.split(':').map(decodeURIComponent)
      return unsentDocs.get().find(doc => doc.projectId === projectId && doc.id === id) ?? { projectId, id }
    }),
  )

/** The service won't take what they wrote, so it's theirs to keep. */
export function returnDoc(doc: Doc, text: string, news: string): void {
  const place = `document:${doc.id}`
  setDraft(place, text)
  showLostDrafts(news, [place])
  noteUnsentDoc(doc, false)
}

/** The local copy goes with the session. */
export const returnAtSessionEnd = (doc: Doc, read: () => string, isMissing = () => true): Stop =>
  onSessionEnd(() => {
    if (readStored(keyOf(doc)) === null) return
    if (isMissing()) returnDoc(doc, read(), 'You were signed out before this document was saved')
    else noteUnsentDoc(doc, false)
  })
