import { viewDefinitionSchema } from '../../format/view-definition.ts'
import { actionStore } from '../actions/action-state.ts'
import type { ViewHost } from '../actions/open-view.ts'
import { createViewForm } from '../form/view-form.ts'
import type { GraphHost } from '../graph/graph-host.ts'
import { createViewReadings } from '../readings/view-readings.ts'
import { createViewControls } from './view-controls.ts'
import { viewSurfaceMessages } from './view-surface-messages.ts'

export type ViewRuntime = ReturnType<typeof createViewRuntime>

type Surroundings = { readonly host: () => ViewHost; readonly graph: () => GraphHost | null }

/** All that an open view holds besides its looks. It asks for its surroundings anew at each call. */
export function createViewRuntime(definition: string, { host, graph }: Surroundings) {
  const view = viewDefinitionSchema.parse(JSON.parse(definition))
  const readings = createViewReadings(
    view,
    0,
    (...call) => host().gateway.onRead(...call),
    (...call) => host().gateway.onAction(...call),
  )
  const { lookupSelections } = host().gateway
  const lookup = lookupSelections && {
    initial: lookupSelections.read(view),
    save: (key: string | undefined) => lookupSelections.write(view, key),
  }
  const form = createViewForm(view, readings, lookup)
  const state = actionStore()
  const controls = createViewControls({ view, readings, form, state, host, graph })
  return { view, readings, form, state, controls, surfaceMessages: viewSurfaceMessages(view) }
}
