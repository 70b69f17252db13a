import { useMemo, useSyncExternalStore } from 'react'
import { stableJson } from '#core/stable-json.ts'
import type { View, ViewState } from './view.ts'

type FollowedView<Data> = Pick<View<Data>, 'subscribe' | 'getSnapshot' | 'refresh'>

/** Several views as one, with a state for each. */
export function followViews<Data>(views: readonly FollowedView<Data>[]) {
  let shown: readonly ViewState<Data>[] = []
  return {
    subscribe: (listener: () => void) => {
      const stops = views.map(view => view.subscribe(listener))
      return () => {
        for (const stop of stops) stop()
      }
    },
    getSnapshot: () => {
      const states = views.map(view => view.getSnapshot())
      if (states.length !== shown.length || states.some((state, index) => state !== shown[index])) shown = states
      return shown
    },
    refresh: async () => {
      await Promise.all(views.map(view => view.refresh()))
    },
  }
}

/** Follows one view for each of the inputs, in their order. The function must stay the same. */
export function useViews<Input, Data>(viewOf: (input: Input) => FollowedView<Data>, inputs: readonly Input[]) {
  const wanted = stableJson(inputs)
  const followed = useMemo(() => followViews((JSON.parse(wanted) as readonly Input[]).map(viewOf)), [viewOf, wanted])
  return { states: useSyncExternalStore(followed.subscribe, followed.getSnapshot), refresh: followed.refresh }
}
