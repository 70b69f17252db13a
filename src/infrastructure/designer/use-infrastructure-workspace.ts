import { useCallback, useMemo, useRef, useState, useSyncExternalStore } from 'react'
import { infrastructureRecords } from '#modules/infrastructure/records.ts'
import type { WorkspaceViews } from '#modules/infrastructure/workspace-views.ts'
import { projectRecords } from '#modules/project/records.ts'
import { failureMessage } from '#src/backend/failure-message.ts'
import { useNow } from '#src/backend/clocks.ts'
import { settleCommand } from '#src/backend/modules/settle-command.ts'
import { useNativeView } from '#src/backend/modules/native-view.ts'
import { flushDrafts, getRemembered, remember, subscribeRemembered } from '#src/host/remembered.ts'
import { errorCodeOf } from '#src/lib/error-code.ts'
import { useSteady } from '#src/lib/use-steady.ts'
import { parseProjectLocation, projectLocationKey } from '#src/navigation/project-location.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import type { DesignGraph } from '../design/design-graph.ts'
import { designIssues } from '../design/design-issues.ts'
import {
  type DesignRecord,
  designerStartState,
  evidenceReference,
  normalizeInfrastructureRecord,
  reconciledDraft,
} from '../design/design-record.ts'
import type { DesignAction } from '../design/design-reducer.ts'
import { type DraftChange, mergeDesignDraft, updateDesignDraft } from '../design/draft-changes.ts'
import { joinSteps } from '../design/join-designs.ts'
import { repositoryScanStatus, scanStalled } from '../design/repository-scan.ts'
import { normalizeViewsRecord, parseStoredView } from '../views/format/views-record.ts'
import { infrastructureViewsGateway } from '../views/runtime/infrastructure-views-gateway.ts'
import { createViewRequestDrafts } from '../views/workspace/view-request-drafts.ts'
import type { DesignerInputs } from './designer-inputs.ts'
import { designDraftKey, readDesignDraft, writeDesignDraft } from './draft-store.ts'
import { createRefreshEntry } from './refresh-entry.ts'

export type WorkspaceInputs = {
  readonly groupId: string
  readonly viewerId?: string
  readonly name: string
  /** The designer shows, and its project is known. */
  readonly active: boolean
  readonly focused?: boolean
  /** Adds a text to what is written in the project's chat, and goes there. */
  readonly onDiscuss?: (text: string) => void
  /** Asks the project's chat for a resource's dashboard. */
  readonly onGenerateView?: DesignerInputs['onGenerateView']
}

type WorkspaceFeedback = {
  readonly saving: boolean
  readonly saveError: string
  readonly discoveryError: string
  /** The version over which the backend let nobody save, though the record may have a lower one by now. */
  readonly refusedRevision?: number
}

export type InfrastructureWorkspace = ReturnType<typeof InfrastructureWorkspace>

/** A project's design: what is saved, what the person made of it since, and the ways between the two. */
export function InfrastructureWorkspace(inputs: WorkspaceInputs) {
  const { groupId, viewerId, active } = inputs
  const commands = useRecords(infrastructureRecords).commands
  const design = useNativeView(infrastructureRecords, 'get', { placeId: groupId })
  const savedViews = useNativeView(infrastructureRecords, 'views', { placeId: groupId })
  const project = useNativeView(projectRecords, 'get', { id: groupId })

  const member = project.data?.members.find(({ id }) => id === viewerId)
  const canEdit = member?.rights.includes('write') ?? true
  const remote = useMemo(() => normalizeInfrastructureRecord(design.data, { canEdit }), [design.data, canEdit])
  const viewsRecord = useMemo(() => normalizeViewsRecord(savedViews.data), [savedViews.data])

  const key = designDraftKey(viewerId, groupId)
  const stored = useSyncExternalStore(subscribeRemembered, () => readDesignDraft(key))
  const state = useMemo(() => {
    const draft = designerStartState(remote, stored)
    if (!stored || draft.history.length > 0) return draft
    // Others may save again before somebody takes back what a newer design has replaced.
    return { ...draft, history: joinSteps(stored.saved, stored.history, draft.saved) }
  }, [remote, stored])

  const [feedback, setFeedback] = useState<WorkspaceFeedback>({ saving: false, saveError: '', discoveryError: '' })
  const tell = (change: Partial<WorkspaceFeedback>) => setFeedback(before => ({ ...before, ...change }))
  const wasRefused = feedback.refusedRevision === state.revision && remote?.version !== state.revision
  const conflict = remote !== undefined && (remote.version > state.revision || wasRefused)

  const lastTyped = useRef<string>(undefined)
  /** Goes on from what is stored by now: more may have been edited since the change began. */
  const update = (change: DraftChange) => {
    const current = readDesignDraft(key)
    const known = current && remote ? reconciledDraft(current, evidenceReference(remote)) : current
    const draft = mergeDesignDraft(known, change.base, remote?.version)
    const changed = updateDesignDraft(draft, change)
    const next =
      change.type === 'reload'
        ? { ...changed, history: joinSteps(draft.saved, changed.history, changed.saved) }
        : changed
    // However many letters are typed into a field, they are one step back.
    const typed = change.type === 'edit' ? typedField(draft.graph, change.action) : undefined
    const isSameStep = typed !== undefined && typed === lastTyped.current
    lastTyped.current = typed
    writeDesignDraft(key, isSameStep ? { ...next, history: draft.history } : next, change.type !== 'edit')
  }

  const isSaving = useRef(false)
  async function save(_byAgent = false, graph: DesignGraph = state.graph): Promise<DesignRecord> {
    // The save that runs is left alone.
    if (isSaving.current) throw new Error('The design is still saving. Try again when it finishes.')
    isSaving.current = true
    try {
      const problem = saveProblem(remote, conflict, state.graph)
      if (problem) throw new Error(problem)
      tell({ saving: true, saveError: '' })
      const { revision: version } = state
      const answer = await settleCommand(commands.save({ placeId: groupId, graph, version }))
      const result = normalizeInfrastructureRecord(answer, {
        canEdit: remote?.canEdit ?? true,
        repository: remote?.repository,
      })
      if (!result.unreadable) {
        update({ type: 'persisted', base: { ...state, graph }, submitted: graph, result })
      }
      return result
    } catch (error) {
      const refusedRevision = errorCodeOf(error) === 'CONFLICT' ? state.revision : undefined
      tell({
        saveError: failureMessage(error, 'Couldn’t save this design. Your changes are kept.'),
        refusedRevision,
      })
      throw error
    } finally {
      isSaving.current = false
      tell({ saving: false })
      void design.refresh()
    }
  }

  const settleViews = async (command: Parameters<typeof settleCommand<WorkspaceViews>>[0]) => {
    try {
      const answer = await settleCommand(command)
      void savedViews.refresh()
      return normalizeViewsRecord(answer)
    } catch (error) {
      const reading = savedViews.refresh()
      if (errorCodeOf(error) === 'CONFLICT') await reading // the next try goes by what others have saved
      throw error
    }
  }

  const refreshAll = () => void Promise.all([design.refresh(), savedViews.refresh()])
  const way = useSteady({
    dispatch: (action: DesignAction) => update({ type: 'edit', base: state, action }),
    refreshDesign: design.refresh,
    revision: () => viewsRecord.revision,
    saveView: async (...[view, revision]: Parameters<SaveView>) =>
      settleViews(commands.saveView({ placeId: groupId, revision, view: parseStoredView(view) })),
    deleteView: (id: string, revision: number) => settleViews(commands.deleteView({ placeId: groupId, revision, id })),
  })

  const surfaceHandlers = useMemo(() => {
    const viewsKey = `infrastructure-views:v1:${viewerId ?? ''}:${groupId}`
    const drafts = createViewRequestDrafts(getRemembered(viewsKey), text => {
      remember(viewsKey, text)
      flushDrafts()
    })
    const { saveView, deleteView, revision } = way
    return infrastructureViewsGateway({ groupId, viewerId, drafts, saveView, deleteView, revision })
  }, [groupId, viewerId, way])

  // oxlint-disable-next-line react/exhaustive-deps -- each project has its own
  const entry = useMemo(() => createRefreshEntry(way.refreshDesign), [way, groupId])
  const entryState = useSyncExternalStore(entry.subscribe, entry.get)
  const entryRef = useCallback(
    (element: HTMLElement | null) => (element && active ? entry.mount() : undefined),
    [entry, active],
  )

  const now = useNow(1000, active && remote?.scan?.status === 'scanning')
  const discovery = repositoryScanStatus(remote, feedback.discoveryError, scanStalled(remote, now))

  const locationKey = viewerId === undefined ? undefined : projectLocationKey(viewerId, groupId, 'infrastructure')
  return {
    ...inputs,
    remote,
    state,
    dispatch: way.dispatch,
    save,
    update,
    entryRef,
    entry,
    entryState,
    views: {
      value: viewsRecord,
      loading: savedViews.status === 'loading',
      error: savedViews.error,
      projectError: design.error,
    },
    surfaceHandlers,
    location: locationKey === undefined ? undefined : parseProjectLocation(getRemembered(locationKey)),
    locationKey,
    discovery,
    result: remote?.scan?.result,
    feedback,
    tell,
    conflict,
    refreshViews: savedViews.refresh,
    refreshAll,
  }
}

function typedField({ nodes }: DesignGraph, action: DesignAction): string | undefined {
  if (action.type === 'configure-field') return `${action.id} ${action.key}`
  if (action.type !== 'configure') return undefined
  // The form sends the name and the setting together.
  const { id, name } = action
  return `${id} ${nodes.find(node => node.id === id)?.name === name ? 'setting' : 'name'}`
}

type SaveView = Parameters<typeof infrastructureViewsGateway>[0]['saveView']

function saveProblem(remote: DesignRecord | undefined, conflict: boolean, graph: DesignGraph): string | undefined {
  if (!remote) return 'The design is still loading. Try again when it finishes.'
  // Over a design that can't be read, an empty one would be saved.
  if (!remote.canEdit || remote.unreadable) return 'You can view this design, but cannot change it right now.'
  if (conflict) return 'A newer design was saved. Load it and review your changes before building.'
  const [issue] = designIssues(graph)
  return issue && `${issue.message} Your edits are kept.`
}
