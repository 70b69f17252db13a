import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { ALONE_LEAVE_MS, ALONE_WARNING_MS } from '#src/backend/backend.ts'
import type { Stop } from '#src/lib/listeners.ts'
import { hear } from '../transport/emitter.ts'
import type { SfuMeeting } from '../transport/meeting.ts'
import type { SfuParticipant } from '../transport/participants.ts'
import type { CallContext } from './call-state.ts'
import { isAlone, isOther } from './others-in.ts'

/** Ends a call in which one has been alone for long, after a warning. Calls between two end sooner. */
export function watchAlone(meeting: SfuMeeting, { store, leave }: CallContext): Stop {
  const { joined } = meeting.participants
  const id = `voice-idle-${meeting.self.peerId}`
  let timers: ReturnType<typeof setTimeout>[] = []

  const warn = (place: string) =>
    defaultToaster(`You're alone here. You'll leave this ${place} in a minute.`, {
      id,
      duration: ALONE_WARNING_MS,
      action: { label: 'Stay', onAction: check },
    })
  const end = () => {
    defaultToaster.dismiss(id)
    if (store.get().meeting !== meeting) return
    void leave()
    defaultToaster('You left because you were alone for a while')
  }
  function check() {
    for (const timer of timers) clearTimeout(timer)
    timers = []
    const { target } = store.get()
    if (!target || target.pair || !isAlone(meeting)) return
    const place = target.dm ? 'call' : 'voice channel'
    timers = [setTimeout(() => warn(place), ALONE_LEAVE_MS - ALONE_WARNING_MS), setTimeout(end, ALONE_LEAVE_MS)]
  }

  const onChange = (participant: SfuParticipant) => {
    if (isOther(meeting, participant)) check()
  }

  check()
  const stops = [hear(joined, 'participantJoined', onChange), hear(joined, 'participantLeft', onChange)]
  return () => {
    for (const timer of timers) clearTimeout(timer)
    for (const stop of stops) stop()
    defaultToaster.dismiss(id)
  }
}
