import { failureMessage } from '#src/backend/failure-message.ts'
import { flushDrafts, remember } from '#src/host/remembered.ts'
import { mergeDiscoveredGraph } from '../design/draft-changes.ts'
import type { DesignerInputs } from './designer-inputs.ts'
import type { InfrastructureWorkspace } from './use-infrastructure-workspace.ts'

/** Hands the workspace to the designer. What can't be reached yet is left out, and the designer hides it. */
export function connectInfrastructureDesigner(workspace: InfrastructureWorkspace): DesignerInputs {
  const { groupId, remote, state, dispatch, save, update, tell, feedback, views, entry, locationKey } = workspace
  const { onGenerateView, result: found } = workspace
  return {
    state,
    dispatch,
    entryRef: workspace.entryRef,
    discovery: workspace.discovery,
    name: workspace.name,
    focused: workspace.focused,
    initialLocation: workspace.location,
    onSave: byAgent => save(byAgent),
    onSaveGraph: (graph, byAgent) => save(byAgent, graph),
    inventoryStatus: remote?.cloudflareInventoryStatus,
    relationships: remote?.cloudflareRelationships,
    onGenerateView:
      onGenerateView &&
      (async (...request) => {
        const answer = await onGenerateView(...request)
        await workspace.refreshViews()
        return answer
      }),
    surfaces: {
      ...workspace.surfaceHandlers,
      projectId: groupId,
      compositionScope: JSON.stringify([groupId, state.revision, state.graph]),
      value: views.value,
      loading: views.loading,
      error: views.error && failureMessage(views.error, 'Couldn’t load saved views.'),
    },
    onLocationChange:
      locationKey === undefined
        ? undefined
        : location => {
            remember(locationKey, JSON.stringify(location))
            flushDrafts()
          },
    loading: !remote && !views.projectError,
    loadError: remote ? remote.unreadable : views.projectError !== undefined,
    onRetryLoad() {
      void entry.refresh()
      workspace.refreshAll()
    },
    readOnly: !remote?.canEdit || remote.unreadable,
    onUseDiscovery:
      found?.status === 'supported'
        ? () => {
            try {
              dispatch({ type: 'replace', graph: mergeDiscoveredGraph(state.graph, found.graph) })
              tell({ discoveryError: '' })
            } catch (error) {
              tell({ discoveryError: failureMessage(error, 'Couldn’t add discovered resources.') })
            }
          }
        : undefined,
    saving: feedback.saving,
    saveError: feedback.saveError,
    refreshError: workspace.entryState.error,
    onRetryRefresh: () => void entry.refresh(),
    conflict: workspace.conflict
      ? 'A newer design was saved. Your changes are kept. Load it to continue; Undo restores your draft.'
      : undefined,
    onReload:
      remote &&
      (() => {
        update({ type: 'reload', base: state, result: remote })
        tell({ saveError: '' })
      }),
  }
}
