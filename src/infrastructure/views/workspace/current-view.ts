import type { ViewDefinition } from '../format/view-definition.ts'
import type { ViewsRecord } from '../format/views-record.ts'
import type { ViewRequestDraft } from './view-request-drafts.ts'
import type { ViewsWorkspaceProps } from './views-workspace-props.ts'

/** Places of the workspace that are no saved view. */
export const DRAFT = '@draft'
export const NODE = '@node'
export const GENERATE = '@generate'

type Chosen = Pick<ViewsWorkspaceProps, 'gateway' | 'selected' | 'activeId'> & {
  /** What the last save or deletion here has answered. */
  readonly saved: ViewsRecord | undefined
  readonly draft: ViewDefinition | undefined
}

export type ViewChoice = Pick<ViewDefinition, 'id' | 'title' | 'nodeId' | 'workspace'>

type ViewSelection = {
  readonly value: ViewsRecord
  readonly current: ViewDefinition | undefined
  readonly choices: readonly ViewChoice[]
}

/** The views that can be opened, and the one that is. One whose resources can't be read says so itself. */
export function currentViewSelection({ gateway, selected, activeId, saved, draft }: Chosen): ViewSelection {
  const value = saved && saved.revision > gateway.value.revision ? saved : gateway.value
  const { views } = value
  const current = () => {
    if (activeId === DRAFT) return draft
    if (activeId !== NODE) return views.find(({ id }) => id === activeId)
    const ofNode = views.filter(({ nodeId }) => selected !== undefined && nodeId === selected)
    return ofNode.find(({ workspace }) => workspace) ?? (gateway.onGenerate ? undefined : ofNode[0])
  }
  return {
    value,
    current: current(),
    choices: draft ? [...views, { id: DRAFT, title: `Draft · ${draft.title}`, nodeId: draft.nodeId }] : views,
  }
}

type Generating = Pick<ViewsWorkspaceProps, 'gateway' | 'selected' | 'activeId' | 'readOnly'> & {
  readonly current: ViewDefinition | undefined
  readonly isRebuilding: boolean
  readonly request: ViewRequestDraft | undefined
}

/** Under which key the request for a view lies that belongs to what is open. */
export const requestKey = (activeId: string | undefined, selected: string | undefined, isRebuilding: boolean) =>
  activeId === NODE || isRebuilding ? `@workspace:${selected ?? ''}` : '@new'

/** Whether a view is being asked for in place of what is open. */
export function isGenerating({ gateway, activeId, readOnly, current, isRebuilding, request }: Generating): boolean {
  if (!gateway.onGenerate || readOnly) return false
  const isBusy = request?.busy === true
  const isRequested = activeId === GENERATE || (activeId === NODE && !current) || isRebuilding
  return (isRequested || (activeId === NODE && isBusy)) && (isBusy || (!gateway.loading && !gateway.error))
}
