import { useMemo, useState } from 'react'
import { useLocation, useRouter } from '@tanstack/react-router'
import type { OpenThread } from './workspace-state.ts'

/**
 * The thread that stands beside the conversation. The address names it, so that going back closes it and a link opens
 * it; what to look at in it is remembered here.
 */
export function useOpenThread(channelId: string | undefined) {
  const router = useRouter()
  const threadId = useLocation({ select: ({ search }) => search.thread })
  const [asked, setAsked] = useState<OpenThread | null>(null)

  const setThreadOpen = (thread: OpenThread | null) => {
    setAsked(thread)
    if (thread?.threadId === threadId) return
    void router.navigate({
      to: '.',
      search: before => ({ ...before, thread: thread?.threadId, message: undefined }),
      replace: thread === null,
    })
  }
  const open = useMemo(() => {
    if (!threadId || !channelId) return null
    return asked?.threadId === threadId && asked.channelId === channelId ? asked : { channelId, threadId }
  }, [asked, channelId, threadId])
  return { threadOpen: open, setThreadOpen, focusThread: setAsked }
}
