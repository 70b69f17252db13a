import { tell } from '#kit/collections/announcer.ts'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { PAIR_LEFT_GRACE_MS } from '#src/backend/backend.ts'
import type { Stop } from '#src/lib/listeners.ts'
import { hear } from '../transport/emitter.ts'
import type { SfuMeeting } from '../transport/meeting.ts'
import type { SfuParticipant } from '../transport/participants.ts'
import type { CallContext } from './call-state.ts'
import { isAlone, isOther } from './others-in.ts'
import type { VoiceActions } from './voice-snapshot.ts'

/** Says who comes, goes and shares, and ends a call between two when the other has gone. */
export function followOthers(meeting: SfuMeeting, call: CallContext, watch: VoiceActions['watch']): Stop {
  const { store, leave, audio } = call
  const { joined } = meeting.participants
  let goodbye: ReturnType<typeof setTimeout> | undefined

  const stopWaiting = () => {
    clearTimeout(goodbye)
    if (store.get().leftBy) store.set({ leftBy: null })
  }
  /** For those who don't see the tiles. Who has two devices there, or a new session, neither comes nor goes. */
  const say = ({ id, userId, name }: SfuParticipant, deed: 'joined' | 'left') => {
    const isThereAnyway = joined.toArray().some(other => other.id !== id && other.userId === userId)
    if (!isThereAnyway && userId !== meeting.self.customParticipantId) tell(`${name} ${deed} the call`)
  }
  const onLeft = (participant: SfuParticipant) => {
    const { userId, name } = participant
    audio.playVoiceSound('peer-leave')
    const { target, calling, awaited, leftBy } = store.get()
    // Who still waits for the other one has only lost their own second computer.
    if (!target?.pair || !isAlone(meeting) || calling || awaited || leftBy) return say(participant, 'left')
    store.set({ leftBy: { id: userId, name } })
    goodbye = setTimeout(() => {
      store.set({ leftBy: null })
      if (store.get().meeting !== meeting) return
      void leave()
      defaultToaster(`${name} left the call`)
    }, PAIR_LEFT_GRACE_MS)
  }
  const noticeOf = ({ id }: SfuParticipant) => `voice-share-${id}`
  const onShare = (participant: SfuParticipant) => {
    const { userId, name, screenShareEnabled } = participant
    const id = noticeOf(participant)
    const { target, watching } = store.get()
    if (!screenShareEnabled || !userId) return defaultToaster.dismiss(id)
    if (!target || userId === meeting.self.customParticipantId || watching === userId) return
    defaultToaster(`${name} is sharing their screen`, {
      id,
      duration: SHARE_NOTICE_MS,
      action: {
        label: 'Watch',
        onAction() {
          const { target: now } = store.get()
          if (now) watch(now, userId)
        },
      },
    })
  }

  /** It stands over the picture that it offers. */
  const endOffer = () => {
    const { watching } = store.get()
    for (const one of joined.toArray()) if (one.userId === watching) defaultToaster.dismiss(noticeOf(one))
  }

  for (const participant of joined.toArray()) if (participant.screenShareEnabled) onShare(participant)
  const stops = [
    store.subscribe(endOffer),
    hear(joined, 'participantJoined', participant => {
      audio.playVoiceSound('peer-join')
      say(participant, 'joined')
      if (isOther(meeting, participant)) stopWaiting()
    }),
    hear(joined, 'participantLeft', onLeft),
    hear(joined, 'screenShareUpdate', onShare),
  ]
  return () => {
    clearTimeout(goodbye)
    for (const stop of stops) stop()
  }
}

const SHARE_NOTICE_MS = 8000
