import { useRef, useState } from 'react'
import { randomId } from '#core/random-id.ts'
import { withSource } from '#kit/core/state/change-source.ts'
import { failureMessage } from '#src/backend/failure-message.ts'
import type { DesignGraph } from '../design/design-graph.ts'
import { hasReadableOperations } from '../views/resource-state/request-resource-dashboard.ts'
import type { DesignerInputs } from './designer-inputs.ts'

/** How far a resource's dashboard is, while it has no saved view. */
export type DashboardPreparation = {
  readonly key: string
  readonly busy: boolean
  readonly generation?: 'sending' | 'queued' | 'available' | 'unavailable'
  /** Of the message that asks for it. */
  readonly requestId?: string
  readonly error?: string
}

/** Does what a bot asked for in the bot's name. */
export const asAgent = <Answer>(byAgent: boolean, work: () => Answer): Answer =>
  byAgent ? withSource('agent', work) : work()

const runtimeOf = (graph: DesignGraph, id: string) => graph.nodes.find(node => node.id === id)?.runtime

/** Another one when the resource is linked to something else. */
export function dashboardKey(id: string, graph: DesignGraph): string {
  const { appId = null, resourceId = null } = runtimeOf(graph, id) ?? {}
  return JSON.stringify([id, appId, resourceId])
}

/** Makes a resource's first view, or has the project's chat make it. */
export function useDashboards({
  state: { graph },
  surfaces,
  readOnly,
  onCreateDefaultView,
  onGenerateView,
}: DesignerInputs) {
  const [preparations, setPreparations] = useState<ReadonlyMap<string, DashboardPreparation>>(new Map())
  const inFlight = useRef(new Set<string>())
  const put = (key: string, preparation: Omit<DashboardPreparation, 'key'>) =>
    setPreparations(before => new Map([...before, [key, { key, ...preparation }]]))

  /** One thing at a time for each resource. */
  async function once(key: string, work: () => Promise<void>) {
    if (inFlight.current.has(key)) return
    inFlight.current.add(key)
    try {
      await work()
    } finally {
      inFlight.current.delete(key)
    }
  }

  async function send(id: string, name: string, byAgent: boolean, passFailures: boolean) {
    const key = dashboardKey(id, graph)
    const runtime = runtimeOf(graph, id)
    if (!runtime || !onGenerateView) return
    const { requestId = randomId() } = preparations.get(key) ?? {}
    put(key, { busy: true, generation: 'sending', requestId })
    try {
      const answer = await asAgent(byAgent, () => onGenerateView(id, name, requestId, runtime))
      put(key, { busy: false, requestId, ...(answer === 'requested' && { generation: 'queued' }) })
    } catch (error) {
      const text = failureMessage(error, 'Couldn’t send the dashboard request. Try again.')
      put(key, { busy: false, generation: 'available', requestId, error: text })
      if (passFailures) throw error
    }
  }

  return {
    preparationOf: (id: string) => preparations.get(dashboardKey(id, graph)),

    prepareDefault: async (id: string, byAgent: boolean) => {
      const node = graph.nodes.find(other => other.id === id)
      if (!node?.runtime || !onCreateDefaultView) return
      const key = dashboardKey(id, graph)
      await once(key, async () => {
        put(key, { busy: true })
        try {
          const isMade = await asAgent(byAgent, () => onCreateDefaultView(id, byAgent))
          if (isMade) return put(key, { busy: false })
          const isReadable = onGenerateView && surfaces && hasReadableOperations(await surfaces.onCatalog(id), id)
          if (isReadable && !readOnly) return await send(id, node.name, byAgent, false)
          put(key, { busy: false, generation: isReadable ? 'available' : 'unavailable' })
        } catch (error) {
          put(key, {
            busy: false,
            error: failureMessage(error, 'Couldn’t prepare this dashboard. Your data is still available.'),
          })
        }
      })
    },

    generateDashboard: async (id: string, name: string, byAgent: boolean) => {
      const key = dashboardKey(id, graph)
      if (preparations.get(key)?.generation === 'queued') return
      await once(key, () => send(id, name, byAgent, byAgent))
    },
  }
}
