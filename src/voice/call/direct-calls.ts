import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { PAIR_CONNECT_WAIT_MS, RING_TIMEOUT_MS } from '#src/backend/backend.ts'
import { unasked } from '#src/lib/asked-first.ts'
import type { Stop } from '#src/lib/listeners.ts'
import { hear } from '../transport/emitter.ts'
import { createRoomStateStore } from '../transport/room-polls.ts'
import type { VoiceClient } from '../transport/voice-client.ts'
import { voiceRoomId, voiceScopeId } from '../transport/voice-scope.ts'
import type { CallStore } from './call-state.ts'
import { isAlone, isOther } from './others-in.ts'
import { ringWhileJoining, watchPeerArrival } from './ringing.ts'
import type { VoiceActions } from './voice-snapshot.ts'
import type { CallPerson, VoiceTarget } from './voice-target.ts'

type Tools = {
  readonly store: CallStore
  readonly client: VoiceClient
  readonly join: (target: VoiceTarget) => Promise<boolean>
  readonly leave: () => Promise<void>
  readonly openCall: () => void
}

/** Calls in direct chats: to ring somebody, to answer, and to wait for each other. */
export function createDirectCalls({ store, client, join, leave, openCall }: Tools) {
  let stopWaiting: Stop = () => {}

  const roomOf = (target: VoiceTarget) => ({ scopeId: voiceScopeId(target), roomId: voiceRoomId(target) })

  function cancelPending() {
    const { pending } = store.get()
    if (!pending) return
    pending.ring?.abort()
    store.set({ pending: null })
  }

  /** Goes to a call that one is in already. */
  function reopen(target: VoiceTarget): boolean | undefined {
    const { target: current, meeting } = store.get()
    if (target.channelId !== current?.channelId) return undefined
    if (meeting) openCall()
    else store.set({ pendingOpen: true })
    return meeting !== undefined
  }

  const call: VoiceActions['call'] = async (target, who, { going = false, wait = true, selfId }) => {
    const isOpen = reopen(target)
    if (isOpen !== undefined) return isOpen
    if (going) {
      const isConnected = await join(target)
      if (isConnected) openCall()
      return isConnected
    }

    cancelPending()
    const room = roomOf(target)
    const states = createRoomStateStore(client, room.scopeId, room.roomId)
    const pressed = performance.now()
    let isMine = () => false
    const ring = await ringWhileJoining(
      {
        ring: () =>
          client.ring(room).finally(() => {
            console.info('[voice call] ring answered', Math.round(performance.now() - pressed), 'ms after the press')
          }),
        cancel: () => unasked(() => client.decline(room)),
        room: {
          subscribe: states.subscribe,
          get() {
            const state = states.get()
            return state && { ring: state.ring, peers: state.participants.filter(({ userId }) => userId !== selfId) }
          },
        },
        ...(wait && {
          onDeclined() {
            void leave()
            defaultToaster(`${who.name} declined`)
          },
        }),
      },
      () => join(target),
      handle => {
        const pending = { dmId: target.channelId, who, ring: handle }
        store.set({ pending, pendingOpen: true })
        isMine = () => store.get().pending === pending
      },
    )
    const wasSeen = ring?.connected() ?? false
    if (ring) {
      if (isMine() && store.get().pendingOpen) openCall()
      if (wait) awaitAnswer(who, wasSeen)
    }
    if (isMine()) store.set({ pending: null })
    return ring !== undefined
  }

  function awaitAnswer(who: CallPerson, seen = false): void {
    const { target, meeting } = store.get()
    if (!meeting || !target?.dm || !isAlone(meeting)) return
    stopWaiting()
    const { scopeId, roomId } = roomOf(target)
    const states = createRoomStateStore(client, scopeId, roomId)
    const selfId = meeting.self.customParticipantId
    let isSeen = seen

    const finish = () => {
      clearTimeout(timer)
      for (const stop of stops) stop()
      stopWaiting = () => {}
      store.set({ calling: null })
    }
    const end = (text: string) => {
      finish()
      if (store.get().meeting !== meeting) return
      void leave()
      defaultToaster(text)
    }
    const look = () => {
      const state = states.get()
      if (!state) return
      if (state.ring?.by === selfId) isSeen = true
      else if (state.participants.some(({ userId }) => userId !== selfId)) {
        finish()
        if (target.pair && isAlone(meeting)) awaitPeer(who, RING_TIMEOUT_MS)
      } else if (isSeen && !state.ring) end(`${who.name} declined`)
    }
    const timer = setTimeout(() => end(`${who.name} didn't answer`), RING_TIMEOUT_MS)
    const stops = [
      states.subscribe(look),
      hear(meeting.participants.joined, 'participantJoined', one => isOther(meeting, one) && finish()),
    ]
    stopWaiting = finish
    store.set({ calling: who })
  }

  const answer: VoiceActions['answer'] = async (target, who) => {
    const isOpen = reopen(target)
    if (isOpen !== undefined) return isOpen
    cancelPending()
    const pending = { dmId: target.channelId, who }
    store.set({ pending, pendingOpen: true })
    const isConnected = await join(target)
    const { meeting, pending: now, pendingOpen } = store.get()
    if (isConnected && meeting) {
      if (now === pending && pendingOpen) openCall()
      if (target.pair && isAlone(meeting)) awaitPeer(who, PAIR_CONNECT_WAIT_MS)
    }
    if (store.get().pending === pending) store.set({ pending: null })
    return isConnected
  }

  /** Waits for a person who has called, or has answered, and is on their way into the call. */
  function awaitPeer(who: CallPerson, ms: number): void {
    const { meeting } = store.get()
    if (!meeting) return
    stopWaiting()
    const finish = () => {
      stop()
      stopWaiting = () => {}
      store.set({ awaited: null })
    }
    const giveUp = () => {
      if (store.get().meeting !== meeting) return
      void leave()
      defaultToaster(`${who.name} couldn't connect`, { description: 'The call ended. You can call them back.' })
    }
    const { participants, self } = meeting
    const stop = watchPeerArrival(participants.joined, ms, finish, giveUp, self.customParticipantId)
    stopWaiting = finish
    store.set({ awaited: who })
  }

  return { call, answer, awaitAnswer, cancelPending, stopWaiting: () => stopWaiting() }
}
