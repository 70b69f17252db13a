import { useEffect, useMemo, useRef, useState, useSyncExternalStore } from 'react'
import { MINE, setDraft, textIn } from '#src/host/drafts/drafts.ts'
import { deletePlace, showLostDrafts } from '#src/host/drafts/lost-drafts.ts'
import { errorCodeOf } from '#src/lib/error-code.ts'
import { errorText } from '#src/lib/error-text.ts'
import { createLatest } from '#src/lib/latest.ts'
import { useGone } from '#src/lib/use-effects.ts'
import { useSteady } from '#src/lib/use-steady.ts'
import { sameJson } from '#src/records/same-json.ts'
import type { ViewDefinition } from '../format/view-definition.ts'
import type { ViewsRecord } from '../format/views-record.ts'
import { currentViewSelection, DRAFT, isGenerating, requestKey } from './current-view.ts'
import { viewSource } from './read-view-source.ts'
import { createViewRequestDrafts } from './view-request-drafts.ts'
import type { ViewsWorkspaceProps } from './views-workspace-props.ts'

type WorkspaceState = {
  /** A view that nobody has saved. */
  readonly draft?: ViewDefinition
  /** Of the saved views over which the draft was made; the newest without one. */
  readonly draftRevision?: number
  /** The saved views when the draft was shown, if it was made over these. */
  readonly draftOver?: ViewsRecord
  readonly saved?: ViewsRecord
  readonly busy: boolean
  readonly error: string
  readonly isSourceOpen: boolean
  /** The resource whose commands are shown. */
  readonly commandsTarget?: string
  /** The place whose view is being made anew. */
  readonly rebuilding?: string
}

const CHANGED = 'The saved views changed. Save again to put yours in, also over a newer version.'
const START: WorkspaceState = { busy: false, error: '', isSourceOpen: false }

export type ViewsWorkspaceState = ReturnType<typeof useViewsWorkspace>

/** What is open among a project's views, and what can be done with it. */
export function useViewsWorkspace(props: ViewsWorkspaceProps) {
  const { gateway, selected, activeId, onOpen, readOnly } = props
  const [state, setState] = useState(START)
  const change = (changes: Partial<WorkspaceState>) => setState(last => ({ ...last, ...changes }))
  const { draft, saved, busy } = state

  const { value, current, choices } = currentViewSelection({ ...props, saved, draft })
  const place = JSON.stringify([activeId, selected])
  const isRebuilding = selected !== undefined && state.rebuilding === place

  const [ownDrafts] = useState(() => createViewRequestDrafts('', () => undefined))
  const drafts = gateway.generationDrafts ?? ownDrafts
  const draftKey = requestKey(activeId, selected, isRebuilding)
  const request = useSyncExternalStore(drafts.subscribe, () => drafts.get(draftKey))
  const generating = isGenerating({ ...props, current, isRebuilding, request })

  const { compositionScope } = gateway
  const { revision } = value
  const draftRevision = state.draftRevision ?? revision
  const savedView = (id: string | undefined, { views } = value) => views.find(view => view.id === id)
  const latest = useSteady({ views: () => value })
  /** Where the source of a view stands while somebody edits it. */
  const sourcePlace = (viewId: string) => textIn(gateway.projectId ?? MINE, `view:${viewId}`)
  useGone(savedView(activeId), ({ id, title }) => {
    if (!savedView(id)) showLostDrafts(`“${title}” was deleted`, [sourcePlace(id)])
  })
  const composeContext = useMemo(
    () => JSON.stringify([compositionScope, selected, activeId, revision, draft, request]),
    [compositionScope, selected, activeId, revision, draft, request],
  )

  /** What was begun before something else was opened opens nothing any more. */
  const [beginStay] = useState(createLatest)
  const stay = useRef((): boolean => false)
  useEffect(() => {
    stay.current = beginStay()
    return () => void beginStay()
  }, [beginStay, compositionScope, selected, activeId, draft])

  const leave = () => change({ isSourceOpen: false, commandsTarget: undefined, rebuilding: undefined })
  const open = (target: string | undefined) => {
    leave()
    onOpen(target)
  }

  const run = async (work: () => Promise<void>) => {
    change({ busy: true, error: '' })
    try {
      await work()
    } finally {
      change({ busy: false })
    }
  }

  /** Shows a view for a person to look at before it is saved. */
  const preview = (view: ViewDefinition, madeAt: number) => {
    const before = savedView(view.id)
    // The draft goes with the workspace; its source waits for whoever opens that again.
    if (before) setDraft(sourcePlace(view.id), viewSource(view), viewSource(before))
    change({ draft: view, draftRevision: madeAt, draftOver: madeAt === revision ? value : undefined, error: '' })
    open(DRAFT)
  }

  return {
    ...state,
    draftRevision,
    value,
    current,
    choices,
    drafts,
    draftKey,
    isRebuilding,
    generating,
    isRequestBusy: request?.busy === true,
    composeContext,
    sourcePlace,
    change,
    leave,
    open,
    preview,

    compose: (view: ViewDefinition) => {
      if (readOnly || busy) throw new Error('Views cannot be edited right now.')
      preview(view, revision)
    },

    save: async (byAgent: boolean) => {
      if (!draft || readOnly) return
      const isStillOpen = stay.current
      try {
        await run(async () => {
          const answer = await gateway.onSave(draft, draftRevision, byAgent).catch((error: unknown) => {
            const newest = latest.views()
            const { draftOver } = state
            const isUntouched = draftOver && sameJson(savedView(draft.id, draftOver), savedView(draft.id, newest))
            if (errorCodeOf(error) !== 'CONFLICT' || !isUntouched) throw error
            return gateway.onSave(draft, newest.revision, byAgent)
          })
          if (!isStillOpen()) return
          setDraft(sourcePlace(draft.id), '')
          change({ saved: answer, draft: undefined })
          open(draft.id)
        })
      } catch (error) {
        // Once the person has been told, the next press saves over the newer views.
        if (errorCodeOf(error) === 'CONFLICT') change({ error: CHANGED, draftRevision: undefined })
        else change({ error: errorText(error, 'Couldn’t save this view. Your preview is kept.') })
        // A person reads it in the workspace.
        if (byAgent) throw error
      }
    },

    /** Fails when the view is still there. */
    remove: async (byAgent: boolean) => {
      if (!current || readOnly) return
      const isStillOpen = stay.current
      await run(async () => {
        await deletePlace(sourcePlace(current.id), async () => {
          change({ saved: await gateway.onDelete(current.id, revision, byAgent) })
          return true
        })
        if (isStillOpen()) open(undefined)
      })
    },

    /** Makes the resource's own view anew. The saved one stays until the next is there. */
    rebuild: () => {
      drafts.clear(`@workspace:${selected ?? ''}`)
      change({ rebuilding: place })
    },
  }
}
