import { setDataAtPointer } from './data-pointer.ts'
import { type SurfaceComponent, validateA2uiMessage } from './surface-messages.ts'

/** What the messages so far make of a surface. */
export type SurfaceState = {
  readonly id: string
  /** Where in the list the surface was made: one that is deleted and made again is another. */
  readonly generation: number
  readonly components: ReadonlyMap<string, SurfaceComponent>
  readonly data: unknown
}

type Folding = { id: string; generation: number; components: Map<string, SurfaceComponent>; data: unknown }

/** Follows one surface through the messages: the named one, else the first that is made. */
export function foldSurface(messages: readonly unknown[], surfaceId?: string): SurfaceState | null {
  let wantedId = surfaceId
  let state: Folding | null = null
  for (const [position, value] of messages.entries()) {
    const message = validateA2uiMessage(value)
    if (!message) continue
    if ('createSurface' in message) {
      const { surfaceId: id, components = [], dataModel = {} } = message.createSurface
      if (state || (wantedId !== undefined && id !== wantedId)) continue
      wantedId = id
      state = { id, generation: position, components: new Map(components.map(one => [one.id, one])), data: dataModel }
    } else if (!state) {
      continue
    } else if ('updateComponents' in message && message.updateComponents.surfaceId === wantedId) {
      for (const one of message.updateComponents.components) state.components.set(one.id, one)
    } else if ('updateDataModel' in message && message.updateDataModel.surfaceId === wantedId) {
      const { path = '/', value: written } = message.updateDataModel
      state.data = setDataAtPointer(state.data, path, written)
    } else if ('deleteSurface' in message && message.deleteSurface.surfaceId === wantedId) {
      state = null
    }
  }
  return state
}
