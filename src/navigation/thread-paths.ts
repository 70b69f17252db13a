import type { Item } from '#modules/inbox/data.ts'

/** A thread opened by itself. */
export const threadPath = (threadId: string): string => `/modules/threads/${encodeURIComponent(threadId)}`

/** What an item of the inbox opens, if it has a page of its own. */
export function inboxItemPath({ kind, placeId, thingId }: Pick<Item, 'kind' | 'placeId' | 'thingId'>) {
  switch (kind) {
    case 'threadReady':
    case 'threadStuck':
      return threadPath(thingId)
    case 'ask': {
      const threadId = placeId.split('/thread/', 2)[1]
      return threadId ? threadPath(threadId) : undefined
    }
    case 'card':
      return `/modules/projects/${placeId.split('/', 1)[0]}/board`
    case 'mention':
      return undefined
  }
}
