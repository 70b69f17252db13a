import { use, type ComponentType } from 'react'

/** React draws again as soon as a load has failed. Only later somebody may want another try. */
const RETRY_AFTER_MS = 1_000

/** A screen whose code comes when it is first shown, or before, with `preload`. */
export function lateScreen<Props extends object>(load: () => Promise<ComponentType<Props>>) {
  let Loaded: ComponentType<Props> | undefined
  let loading: Promise<ComponentType<Props>> | undefined
  let failedAt = Infinity

  const fetchOnce = () => {
    if (Date.now() - failedAt > RETRY_AFTER_MS) loading = undefined
    if (loading) return loading
    failedAt = Infinity
    loading = load()
    loading.then(
      screen => (Loaded = screen),
      () => (failedAt = Date.now()),
    )
    return loading
  }

  function Late(props: Props) {
    const Screen = Loaded ?? use(fetchOnce())
    return <Screen {...props} />
  }
  return Object.assign(Late, {
    preload: async () => {
      await fetchOnce().catch(() => {}) // shown, it says so
    },
  })
}
