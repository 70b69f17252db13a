import { useMemo, useSyncExternalStore } from 'react'
import { hear } from '../../transport/emitter.ts'
import type { SfuMeeting } from '../../transport/meeting.ts'

type Update = 'audioUpdate' | 'videoUpdate' | 'screenShareUpdate'

/** Draws the component again when somebody comes, goes, or does one of these. The names have to stay the same list. */
export function useParticipantEvents(meeting: SfuMeeting | undefined, names: readonly Update[]): void {
  const store = useMemo(() => {
    let count = 0
    const subscribe = (listener: () => void) => {
      if (!meeting) return () => {}
      const { self, participants } = meeting
      const tell = () => {
        count += 1
        listener()
      }
      const stops = [
        hear(participants.joined, 'participantJoined', tell),
        hear(participants.joined, 'participantLeft', tell),
        ...names.flatMap(name => [hear(participants.joined, name, tell), hear(self, name, tell)]),
      ]
      return () => stops.forEach(stop => stop())
    }
    return { subscribe, getCount: () => count }
  }, [meeting, names])
  useSyncExternalStore(store.subscribe, store.getCount)
}
