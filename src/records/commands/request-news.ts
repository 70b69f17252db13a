import { createListeners } from '#src/lib/listeners.ts'

/** Stored, so that it outlasts the page; done by the backend; or given up. */
export type RequestNews = 'stored' | 'done' | 'refused'

/** Hear what becomes of the commands, by their ids, also of those that an earlier page has left in the queue. */
export const requestNews = createListeners<[requestId: string, news: RequestNews]>()
