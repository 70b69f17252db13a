import { createListeners } from '#src/lib/listeners.ts'

/** Hear the id of each command that the backend has done, also of one that an earlier page has left in the queue. */
export const answeredRequests = createListeners<[requestId: string]>()
