import { use, type ComponentType } from 'react'
import { waitForConnection } from '#live/try-again.ts'

const FIRST_PAUSE_MS = 1_000
const MAX_PAUSE_MS = 30_000
/** React 19 shows a loaded `Suspense` only 300 ms after the one before it (its `FALLBACK_THROTTLE_MS`). */
const REVEAL_MS = 300

let comingScreens = 0

/** Some place of the page waits for its code, maybe without a sign of it. */
export const isScreenComing = (): boolean => comingScreens > 0

/**
 * A screen whose code comes when it is first shown, or before, with `preload`. Code that can't be loaded is tried again
 * until it is there: its place goes on waiting for it, and everything around it stays.
 */
export function lateScreen<Props extends object>(load: () => Promise<ComponentType<Props>>) {
  let loading: Promise<ComponentType<Props>> | undefined
  let isLoaded = false
  /** What its place waits for. It stays the same: React complains when a place waits for something else than before. */
  let awaited: Promise<ComponentType<Props>> | undefined

  const fetchOnce = () => {
    if (loading) return loading
    const started = load()
    loading = started
    started.then(
      screen => {
        // React reads a promise that says what came of it without waiting.
        void Object.assign(started, { status: 'fulfilled', value: screen })
        isLoaded = true
      },
      () => (loading = undefined),
    )
    return started
  }

  const fetchPatiently = async () => {
    for (let pause = FIRST_PAUSE_MS; ; pause = Math.min(2 * pause, MAX_PAUSE_MS)) {
      comingScreens++
      const askedAt = Date.now()
      try {
        return await fetchOnce()
      } catch (error) {
        if (pause === FIRST_PAUSE_MS) console.error('A part of the page can’t be loaded yet', error)
      } finally {
        setTimeout(() => comingScreens--, REVEAL_MS)
      }
      await waitForConnection(pause, askedAt, new AbortController().signal)
    }
  }

  function Late(props: Props) {
    const Screen = use((awaited ??= isLoaded && loading ? loading : fetchPatiently()))
    return <Screen {...props} />
  }
  return Object.assign(Late, {
    preload: async () => {
      await fetchOnce().catch(() => {}) // shown, it is tried again
    },
  })
}
