import type { ChatTarget, EngineThread } from '../rows/work-rows.ts'

/** Finds the thread that a reply has started, which tells only what it is about. */
export const threadOpener =
  (threads: readonly EngineThread[], open: (chat: ChatTarget) => void) =>
  (about: string): (() => void) | undefined => {
    const wanted = about.trim().toLowerCase()
    const found = threads.find(thread => {
      const title = thread.title.trim().toLowerCase()
      return title === wanted || title.startsWith(`${wanted}:`)
    })
    return found && (() => open({ id: found.id, name: found.title, url: found.url, kind: 'thread' }))
  }
