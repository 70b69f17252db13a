import { createContext } from 'react'
import { randomId } from '#core/random-id.ts'
import { bindingRecords } from '#modules/binding/records.ts'
import type { Connector } from '#modules/connector/data.ts'
import { connectorRecords } from '#modules/connector/records.ts'
import { threadPlaceId } from '#modules/project/place.ts'
import { isFailure } from '#src/backend/failure-message.ts'
import { serverPlaceId } from '#src/backend/backend-address.ts'
import { useRecords, useRecordsView } from '#src/records/records-binding.tsx'

/** The server around a thread; none for projects outside of one. */
export const ThreadConnectorsContext = createContext<
  { readonly serverId: string; readonly canManageServer: boolean } | undefined
>(undefined)

export type ThreadConnector = Pick<Connector, 'id' | 'name' | 'status'> & {
  readonly on: boolean
  readonly offBy?: string
  readonly offAt?: string
}

const OFF = 'connectorOff'
/** Another window was faster. */
const doneAlready = ['ALREADY_ATTACHED', 'NOT_ATTACHED']

/** The server's connectors, which can be switched off for one thread alone. */
export function useThreadConnectors(serverId: string, projectId: string, threadId: string) {
  const placeId = threadPlaceId(projectId, threadId)
  const connectors = useRecordsView(connectorRecords, 'listForPlace', { placeId: serverPlaceId(serverId) })
  const bindings = useRecordsView(bindingRecords, 'list', { placeId })
  const { commands } = useRecords(bindingRecords)

  const offIn = new Map(bindings.data?.filter(({ kind }) => kind === OFF).map(off => [off.thingId, off]))
  const items = (connectors.data ?? [])
    .filter(({ status }) => status !== 'removed')
    .map(({ id, name, status }): ThreadConnector => {
      const off = offIn.get(id)
      return { id, name, status, on: !off, ...(off && { offBy: off.attachedBy, offAt: off.attachedAt }) }
    })

  const setOn = async (thingId: string, on: boolean) => {
    const input = { kind: OFF, thingId, placeId }
    const requestId = `connector.${on ? 'on' : 'off'}:${randomId()}`
    const answer = await commands[on ? 'detach' : 'attach'](input, { direct: true, requestId }).result
    if (answer.ok || doneAlready.includes(answer.error.code)) return
    throw isFailure(answer.error) ? new Error('That didn’t change. Try again.') : answer.error
  }
  return { ready: connectors.status === 'ready' && bindings.status === 'ready', items, setOn }
}
