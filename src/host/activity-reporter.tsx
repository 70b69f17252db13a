import { useEffect, useEffectEvent, useRef } from 'react'
import type { ShellState } from '#bridge/shell-state.ts'
import { getHost } from './host.ts'

type Activity = NonNullable<ShellState['activity']>
export type ActivityPlace = Omit<Activity, 'since'>

/** Tells the desktop application where the person is, and since when. */
export function ActivityReporter({ place }: { readonly place: ActivityPlace }) {
  const reported = useRef<Activity>(undefined)
  const report = useEffectEvent(() => {
    const last = reported.current
    // Going from room to room of one server is one stay.
    const stays = last?.kind === place.kind && last.server === place.server
    reported.current = { ...place, since: stays ? last.since : Date.now() }
    getHost()?.setActivity(reported.current)
  })

  const text = JSON.stringify(place)
  useEffect(() => report(), [text])
  useEffect(() => () => getHost()?.setActivity(null), [])
  return null
}
