import { asError, errorCode, errorStatus } from '#src/records/record-errors.ts'
import type { ViewState } from '#src/records/view.ts'

type LoadState =
  | { readonly status: 'idle' | 'unavailable' | 'ready' | 'loading' }
  | { readonly status: 'error'; readonly error: Error }

type Read = Pick<ViewState, 'data' | 'error'>

/** What can be shown of a server, by how the reads of it, its channels and its members went. */
export function serverLoadState(serverId: string | undefined, server: Read, channels: Read, members: Read): LoadState {
  if (!serverId) return { status: 'idle' }
  const reads = [server, channels, members]
  if (isClosed(server.error)) return { status: 'error', error: server.error }
  const isHidden = !server.data && reads.some(({ error }) => isUnavailable(error))
  if (isHidden || isUnavailable(server.error)) return { status: 'unavailable' }
  if (reads.every(({ data }) => data)) return { status: 'ready' }
  const error = reads.find(({ data, error }) => !data && error)?.error
  return error ? { status: 'error', error } : { status: 'loading' }
}

/** Whether the service's operators closed the server. The error says why. */
export const isClosed = (error: Error | undefined): error is Error => errorCode(error) === 'SERVER_CLOSED'

/** Handles the failure of a read whose answer may lack: what is gone or closed is left out, any other failure stays one. */
export function leaveOut(reason: unknown): undefined {
  if (!isUnavailable(asError(reason))) throw reason
}

/** Whether something isn't there for this person: gone, or closed to them. */
export function isUnavailable(error: Error | undefined): boolean {
  if (!error) return false
  const code = errorCode(error)
  if (code === 'FORBIDDEN' || code === 'NOT_FOUND') return true
  const status = errorStatus(error)
  return code !== 'NOT_FOUND_PROCEDURE' && (status === 403 || status === 404)
}
