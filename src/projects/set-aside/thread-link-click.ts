import type { MouseEvent } from 'react'
import { isPlainClick } from '#src/navigation/navigation.ts'

type ThreadLinks = {
  /** Answers whether it could. */
  readonly openThread: (threadId: string) => boolean
  readonly navigate: (path: string) => void
}

/** Opens the threads that links lead to where the person is. It listens before other handlers do. */
export const threadLinkClick =
  ({ openThread, navigate }: ThreadLinks) =>
  (event: MouseEvent): void => {
    if (!isPlainClick(event) || !(event.target instanceof Element)) return
    const path = event.target.closest('a')?.getAttribute('href') ?? ''
    const [, threadId] = /^\/modules\/threads\/([^/?#]+)$/.exec(path) ?? []
    if (threadId === undefined) return
    event.preventDefault()
    if (!openThread(threadId)) navigate(path)
  }
