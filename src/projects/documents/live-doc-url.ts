import { backendUrl } from '#src/backend/backend.ts'
import { socketAddress } from '#src/backend/json-socket.ts'

/** Where the service keeps a document in step. */
export const liveDocUrl = (projectId: string, outputId: string): string =>
  socketAddress(backendUrl(`/docs/${encodeURIComponent(`doc:${projectId}:${outputId}`)}`))
