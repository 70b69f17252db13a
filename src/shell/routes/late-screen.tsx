import { use, type ComponentType } from 'react'

/** A screen whose code comes when it is first shown, or before, with `preload`. A load that failed is tried again. */
export function lateScreen<Props extends object>(load: () => Promise<ComponentType<Props>>) {
  let Loaded: ComponentType<Props> | undefined
  let loading: Promise<ComponentType<Props>> | undefined
  const fetchOnce = () =>
    (loading ??= load().then(
      screen => (Loaded = screen),
      (reason: unknown) => {
        loading = undefined
        throw reason
      },
    ))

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
