import { backendUrl } from '#src/backend/backend.ts'

/** Where the service keeps a document in step. */
export function liveDocUrl(projectId: string, outputId: string): string {
  const room = encodeURIComponent(`doc:${projectId}:${outputId}`)
  const address = new URL(backendUrl(`/docs/${room}`), location.href)
  address.protocol = address.protocol === 'https:' ? 'wss:' : 'ws:'
  return address.href
}
