import type { A2uiAction, PrivateAction } from '#src/agent/surfaces/surface-host.ts'
import { isAgentSource } from '#kit/core/state/change-source.ts'
import { TURN_SECRET } from '../../format/action-issues.ts'
import { graphViewAction } from '../../format/graph-selection.ts'
import type { ViewAction } from '../../format/view-actions.ts'
import { isGraphEvent } from '../../format/view-components.ts'
import { actionFailureNotice, type Review } from '../actions/action-state.ts'
import type { OpenView } from '../actions/open-view.ts'
import { createViewActions } from '../actions/view-actions.ts'
import type { GraphHost } from '../graph/graph-host.ts'
import { componentReadingStates } from '../readings/component-reading-states.ts'

type Driven = OpenView & { readonly graph: () => GraphHost | null }

/** What people and agents do with an open view. */
export function createViewControls(open: Driven) {
  const { view, readings, form, state, graph } = open
  const { act, execute } = createViewActions(open)
  const { change } = state

  /** A person reads the notice; an agent must hear that its press has failed. */
  const told = async (byAgent: boolean, work: () => Promise<unknown>) => {
    const before = state.get().notice
    try {
      await work()
    } catch (error) {
      const { notice } = state.get()
      if (!notice || notice === before) change({ notice: { ...actionFailureNotice(error), isRead: true } })
      if (byAgent) throw error
    }
  }

  const read = (byAgent: boolean, work: () => Promise<unknown>) =>
    told(byAgent, async () => {
      await work()
      if (state.get().notice?.isRead) change({ notice: undefined })
    })

  const retry = (sourceIds: readonly string[], byAgent: boolean) =>
    read(byAgent, async () => {
      const done = await Promise.all(sourceIds.map(id => readings.refresh(id, undefined, byAgent)))
      const failed = sourceIds.find((_, index) => !done[index])
      if (failed === undefined) return
      throw new Error(readings.get()[failed]?.error ?? 'The reading could not be refreshed.')
    })

  const navigate = (event: A2uiAction) => {
    const host = graph()
    if (!host) throw new Error('Open this graph in its authorized project.')
    const navigation = graphViewAction(view, host.graph, event)
    if (navigation?.kind === 'open') host.onOpen(navigation.nodeId)
    else if (navigation) host.onSelect(navigation.nodeId)
  }

  /** Their values go from the surface to the gateway, past all that agents can read. */
  const privateAction = (client: NonNullable<ViewAction['client']>): PrivateAction => {
    const isAssigning = client === 'turn-assign'
    return {
      ...(isAssigning && { path: TURN_SECRET }),
      onAction(event, secret) {
        const byAgent = isAgentSource()
        return told(byAgent, async () => {
          try {
            await act(event, byAgent, secret)
          } finally {
            if (isAssigning) form.clearPrivateDraft()
          }
        })
      },
    }
  }

  return {
    retry,
    privateActions: Object.fromEntries(
      view.actions.flatMap(({ id, client }) => (client ? [[id, privateAction(client)]] : [])),
    ) as Readonly<Record<string, PrivateAction>>,

    refreshAll: (byAgent: boolean) =>
      read(byAgent, async () => {
        if (await readings.refreshAll(byAgent)) return
        throw new Error('Some readings could not be refreshed. Check their errors and try again.')
      }),

    retryComponent: (componentId: string) =>
      retry(componentReadingStates(view, readings.get())[componentId]?.sourceIds ?? [], isAgentSource()),

    handleAction: (event: A2uiAction) => {
      const byAgent = isAgentSource()
      return told(byAgent, async () => (isGraphEvent(event.action.name) ? navigate(event) : act(event, byAgent)))
    },

    /** Editing the form cancels the running action and any open confirmation. */
    handleEdit: (path: string) => {
      state.get().running?.abort()
      if (state.get().review) change({ review: undefined })
      const dropped = form.invalidateLookup(path)
      if (dropped !== undefined) readings.clear(dropped)
    },

    confirm: (review: Review, byAgent: boolean) => execute(review, byAgent, true),
    closeReview: () => change({ review: undefined }),
    cancelRunning: () => state.get().running?.abort(),

    reloadForm() {
      try {
        form.reset()
        change({ review: undefined, notice: { text: 'Current values loaded.', isError: false } })
      } catch (error) {
        change({ notice: actionFailureNotice(error) })
      }
    },
  }
}
