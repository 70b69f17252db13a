import { use, type ComponentType } from 'react'

/** React draws again as soon as a load has failed. Only later somebody may want another try. */
const RETRY_AFTER_MS = 1_000

/** A screen whose code comes when it is first shown, or before, with `preload`. */
export function lateScreen<Props extends object>(load: () => Promise<ComponentType<Props>>) {
  let loading: Promise<ComponentType<Props>> | undefined
  let failedAt = Infinity

  const fetchOnce = () => {
    if (Date.now() - failedAt > RETRY_AFTER_MS) loading = undefined
    if (loading) return loading
    failedAt = Infinity
    const started = load()
    loading = started
    started.then(
      // React reads a promise that says what came of it without waiting.
      screen => Object.assign(started, { status: 'fulfilled', value: screen }),
      () => (failedAt = Date.now()),
    )
    return started
  }

  function Late(props: Props) {
    const Screen = use(fetchOnce())
    return <Screen {...props} />
  }
  return Object.assign(Late, {
    preload: async () => {
      await fetchOnce().catch(() => {}) // shown, it says so
    },
  })
}
