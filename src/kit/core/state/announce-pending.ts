import type { Store } from './store.ts'

const DELAY_MS = 1000

type Context = {
  readonly store: Store
  options(): { readonly pendingAnnouncement?: string }
  onDestroy(callback: () => void): void
}

/** Tells screen readers of an action that takes long. */
export function announcePending(context: Context, isPending: () => boolean) {
  let wasPending = false
  let wait: AbortController | undefined
  const end = () => wait?.abort()
  const stop = context.store.subscribe(() => {
    const pending = isPending()
    if (pending === wasPending) return
    wasPending = pending
    end()
    if (!pending) return
    wait = new AbortController()
    const { signal } = wait
    const timer = setTimeout(() => void announceLoading(context, signal), DELAY_MS)
    signal.addEventListener('abort', () => clearTimeout(timer))
  })
  context.onDestroy(() => {
    end()
    stop()
  })
}

async function announceLoading(context: Context, signal: AbortSignal) {
  // Without the announcer the page still shows that it waits.
  const announcer = await import('#kit/collections/announcer.ts').catch(() => undefined)
  if (!signal.aborted) announcer?.announce(context.options().pendingAnnouncement ?? 'Loading')
}
