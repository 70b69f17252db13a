import { createListeners } from '#src/lib/listeners.ts'
import type { SfuMeeting } from '../transport/meeting.ts'
import type { AudioParts, VoiceGate } from './audio-shapes.ts'
import { keepState, keptState } from './kept-state.ts'
import type { RingHandle } from './ringing.ts'
import type { VoiceActions, VoiceFailure, VoiceSnapshot } from './voice-snapshot.ts'
import type { CallPerson, VoiceTarget } from './voice-target.ts'

/** A direct call from the press until it is joined. */
export type PendingCall = {
  readonly dmId: string
  readonly who: CallPerson
  /** Only of those that one makes oneself. */
  readonly ring?: RingHandle
}

export type CallState = {
  /** Where one is, or is being connected. */
  readonly target: VoiceTarget | null
  /** Only once it has joined. */
  readonly meeting?: SfuMeeting
  readonly reconnecting: boolean
  readonly deafened: boolean
  readonly selfMuted: boolean
  readonly serverMuted: boolean
  readonly serverDeafened: boolean
  readonly openingShare: boolean
  readonly callViewOpen: boolean
  readonly watching: string | null
  readonly failed: VoiceFailure | null
  readonly leftBy: CallPerson | null
  readonly calling: CallPerson | null
  readonly awaited: CallPerson | null
  readonly pending: PendingCall | null
  /** The pending call fills the window. */
  readonly pendingOpen: boolean
}

/** What ends with a call. */
export const OUTSIDE = {
  target: null,
  meeting: undefined,
  reconnecting: false,
  callViewOpen: false,
  watching: null,
  leftBy: null,
  calling: null,
  awaited: null,
} satisfies Partial<CallState>

const INITIAL: CallState = {
  ...OUTSIDE,
  deafened: false,
  selfMuted: false,
  serverMuted: false,
  serverDeafened: false,
  openingShare: false,
  failed: null,
  pending: null,
  pendingOpen: false,
}

export type CallStore = ReturnType<typeof createCallStore>

/** The state of the page's one call. */
export function createCallStore() {
  const changes = createListeners()
  let state: CallState = { ...INITIAL, ...keptState() }
  return {
    get: () => state,
    set(patch: Partial<CallState>) {
      const before = state
      state = { ...state, ...patch }
      keepState(before, state)
      changes.tell()
    },
    subscribe: changes.add,
  }
}

type Sounding = { readonly gate: VoiceGate; readonly level: VoiceSnapshot['level'] }

export function snapshotOf(state: CallState, actions: VoiceActions, { gate, level }: Sounding): VoiceSnapshot {
  const { target, meeting, pending, callViewOpen, openingShare } = state
  const connected = meeting !== undefined
  const current = pending?.dmId === target?.channelId ? pending : null
  return {
    ...actions,
    meeting,
    target,
    connected,
    reconnecting: connected && (state.reconnecting || !navigator.onLine),
    deafened: state.deafened,
    selfMuted: state.selfMuted,
    listening: meeting?.self.listening ?? false,
    serverMuted: state.serverMuted,
    serverDeafened: state.serverDeafened,
    gate,
    level,
    sharing: meeting?.self.screenShareEnabled ?? false,
    canShare: connected,
    canVideo: connected,
    openingShare,
    watching: state.watching,
    callOpen: (callViewOpen && (connected || openingShare)) || (current !== null && state.pendingOpen),
    calling: state.calling ?? (connected && current?.ring ? current.who : null),
    awaited: state.awaited ?? (connected && current && !current.ring ? current.who : null),
    dialing: connected ? null : (current?.who ?? null),
    answering: !connected && current !== null && !current.ring,
    leftBy: state.leftBy,
    failed: state.failed,
  }
}

/** What the parts of the call share. */
export type CallContext = {
  readonly store: CallStore
  readonly audio: AudioParts
  readonly leave: () => Promise<void>
}
