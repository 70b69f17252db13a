import { failureMessage } from '#src/backend/failure-message.ts'
import { createLatest } from '#src/lib/latest.ts'
import type { Stop } from '#src/lib/listeners.ts'
import { valueStore } from '#src/lib/value-store.ts'

type EntryState = { readonly loading: boolean; readonly error?: string }

export type RefreshEntry = ReturnType<typeof createRefreshEntry>

/** Reads once more each time that something is shown. What comes after it was hidden is dropped. */
export function createRefreshEntry(read: () => Promise<unknown>) {
  const { get, set, subscribe } = valueStore<EntryState>({ loading: false })
  const beginShowing = createLatest()
  let isShown = () => false

  async function refresh() {
    const isStillShown = isShown
    if (!isStillShown() || get().loading) return
    const settle = (state: EntryState) => isStillShown() && set(state)
    set({ loading: true })
    try {
      await read()
      settle({ loading: false })
    } catch (error) {
      settle({ loading: false, error: failureMessage(error, 'Couldn’t refresh infrastructure. Try again.') })
    }
  }

  return {
    get,
    subscribe,
    refresh,
    mount(): Stop {
      isShown = beginShowing()
      set({ loading: false })
      void refresh()
      return () => void beginShowing()
    },
  }
}
