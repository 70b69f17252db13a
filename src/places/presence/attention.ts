import { useSyncExternalStore } from 'react'
import { getHost } from '#src/host/host.ts'
import { createFollowers } from '#src/records/followers.ts'
import { watchIdle } from './watch-idle.ts'

let hasLeft = false

/**
 * Whether somebody looks at this page: it shows, its window has the focus, and they haven't left. What marks something
 * read or seen asks here.
 */
export const isLookedAt = (): boolean => document.visibilityState === 'visible' && document.hasFocus() && !hasLeft

const followers = createFollowers(() => {
  const host = getHost()
  const idleness = watchIdle({
    onChange(idle) {
      hasLeft = idle
      followers.tell()
    },
    quietMs: host && (() => host.idleMs()),
  })
  const ended = new AbortController()
  const { signal } = ended
  document.addEventListener('visibilitychange', followers.tell, { signal })
  for (const event of ['focus', 'blur']) window.addEventListener(event, followers.tell, { signal })
  return () => {
    idleness.stop()
    ended.abort()
    hasLeft = false
  }
})

/** Hears whenever that may have changed. */
export const onAttention = followers.subscribe

export const useAttention = (): boolean => useSyncExternalStore(onAttention, isLookedAt)
