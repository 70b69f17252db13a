import { defaultProjectLocation, type ProjectLocation } from '#src/navigation/project-location.ts'
import type { DesignNode } from '../design/design-graph.ts'
import type { DesignerInputs } from './designer-inputs.ts'

type Reached = Pick<DesignerInputs, 'surfaces' | 'readOnly'>

/** Where selecting a resource leads: to its view, to where one can be made, or to its details. */
export function resourceLocation(
  id: string | null,
  resource: DesignNode | undefined,
  { surfaces, readOnly }: Reached,
  returnTo?: string,
): ProjectLocation {
  const onlyWorkspaces = surfaces?.onGenerate !== undefined || returnTo !== undefined
  const view = resource
    ? surfaces?.value.views.find(({ nodeId, workspace }) => nodeId === id && (workspace || !onlyWorkspaces))
    : undefined
  const canMake = resource?.runtime && surfaces?.onGenerate && !readOnly
  const surface = view?.id ?? (canMake ? '@node' : undefined)
  const back = returnTo === undefined ? {} : { returnTo }
  if (surface !== undefined) return { selected: id, view: 'surface', surface, page: 'data', ...back }
  return { selected: id, view: id === null ? 'graph' : 'details', page: 'data', ...back }
}

export const detailsOf = (selected: string): ProjectLocation => ({
  ...defaultProjectLocation,
  selected,
  view: 'details',
})

/** The saved view, or the place for one, that a location shows. */
export function resolveSurface({ surface, selected }: ProjectLocation, surfaces: DesignerInputs['surfaces']) {
  if (surface !== '@node') return surface
  return surfaces?.value.views.find(({ nodeId, workspace }) => nodeId === selected && workspace)?.id
}

/** Gives the focus to what shows the resource or the connection, without scrolling there. */
export function focusGraphNode(id: string | undefined, fallback: HTMLElement | null): void {
  const parts = document.querySelectorAll<HTMLElement>('[data-infrastructure-graph-node], [data-connection]')
  const shown = Array.from(parts).find(
    part => (part.dataset.infrastructureGraphNode ?? part.dataset.connection) === id && part.checkVisibility(),
  )
  const target = shown?.matches('button')
    ? shown
    : shown?.querySelector<HTMLElement>('.infra-node-main, [data-connection] > button')
  ;(target ?? fallback)?.focus({ preventScroll: true })
}
