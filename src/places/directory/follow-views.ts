import { useMemo, useSyncExternalStore } from 'react'
import { stableJson } from '#core/stable-json.ts'
import type { Stop } from '#src/lib/listeners.ts'
import { createFollowers } from '#src/records/followers.ts'
import type { View, ViewState } from '#src/records/view.ts'

type FollowedView<Data> = Pick<View<Data>, 'subscribe' | 'getSnapshot' | 'refresh'>

/** Names the next view by what those before it hold, until there is none. */
type NextView<Data> = (before: readonly ViewState<Data>[]) => FollowedView<Data> | undefined

/** Several views as one. It always follows those that are named now. */
export function followViews<Data>(nextView: NextView<Data>) {
  const stops = new Map<FollowedView<Data>, Stop>()
  let shown: readonly ViewState<Data>[] = []

  const read = () => {
    const views: FollowedView<Data>[] = []
    const states: ViewState<Data>[] = []
    for (let view = nextView(states); view; view = nextView(states)) {
      views.push(view)
      states.push(view.getSnapshot())
    }
    return { views, states }
  }
  const followNamed = () => {
    const { views } = read()
    for (const view of views) if (!stops.has(view)) stops.set(view, view.subscribe(hear))
    for (const view of stops.keys()) if (!views.includes(view)) stopFollowing(view)
  }
  const stopFollowing = (view: FollowedView<Data>) => {
    stops.get(view)?.()
    stops.delete(view)
  }
  const hear = () => {
    followNamed()
    followers.tell()
  }
  const followers = createFollowers(() => {
    followNamed()
    return () => {
      for (const view of stops.keys()) stopFollowing(view)
    }
  })

  return {
    subscribe: followers.subscribe,
    getSnapshot: () => {
      const { states } = read()
      const isSame = states.length === shown.length && states.every((state, index) => state === shown[index])
      if (!isSame) shown = states
      return shown
    },
    refresh: async () => {
      await Promise.all(read().views.map(view => view.refresh()))
    },
  }
}

/** Follows one view for each of the inputs, in their order. */
export function useViews<Input, Data>(viewOf: (input: Input) => FollowedView<Data>, inputs: readonly Input[]) {
  const wanted = stableJson(inputs)
  const followed = useMemo(() => {
    const views = (JSON.parse(wanted) as readonly Input[]).map(viewOf)
    return followViews<Data>(({ length }) => views[length])
  }, [viewOf, wanted])
  return { states: useSyncExternalStore(followed.subscribe, followed.getSnapshot), refresh: followed.refresh }
}
