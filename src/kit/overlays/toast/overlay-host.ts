import { createListeners } from '#src/lib/listeners.ts'
import { pageSingleton } from '#kit/core/input/page-singleton.ts'

export type OverlayEntry = { readonly id: string; readonly type: string; readonly data: unknown }
export type OverlayHost = ReturnType<typeof createOverlayHost>

let mounted = 0

/** A list of what something other than a placed component should render. */
export function createOverlayHost() {
  const listeners = createListeners()
  let entries: readonly OverlayEntry[] = []
  let hosts = 0
  const replace = (next: readonly OverlayEntry[]) => {
    entries = next
    listeners.tell()
  }

  return {
    mount: (type: string, data: unknown): string => {
      const id = `${type}-${++mounted}`
      replace([...entries, { id, type, data }])
      return id
    },
    unmount: (id: string) => {
      const left = entries.filter(entry => entry.id !== id)
      if (left.length < entries.length) replace(left)
    },
    /** In the order in which they were mounted. */
    entries: () => entries,
    subscribe: listeners.add,
    /** Counts a renderer of the entries until the result is called. */
    attachHost: (): (() => void) => {
      let isAttached = true
      hosts++
      return () => {
        if (isAttached) hosts--
        isAttached = false
      }
    },
    hasHost: () => hosts > 0,
  }
}

export const overlayHost = pageSingleton('ui-sdk.overlays@1', createOverlayHost)
