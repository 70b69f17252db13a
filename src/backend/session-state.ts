import { useSyncExternalStore } from 'react'
import type { Stop } from '#live/live-transport.ts'
import { keepTryingHook } from './keep-trying.ts'
import { useOnline } from './page-state.ts'
import type { BootstrapSession } from './session-person.ts'

/** `remembering`: the store is asked who was signed in last. */
type Phase = 'undecided' | 'remembering' | 'signed-in' | 'signed-out'

/** Who is signed in and whether the live stream is down, with the hooks through which screens follow both. */
export function createSessionState() {
  let person: BootstrapSession | undefined
  let phase: Phase = 'undecided'
  let streamDown = false
  const changes = listeners()
  const streamChanges = listeners()

  const useShared = <Value>(read: () => Value) => useSyncExternalStore(changes.add, read)
  const isStreamDown = () => streamDown

  return {
    phase: () => phase,
    person: () => person,
    /** Screens hear of another person with the next announcement. */
    setPerson: (next: BootstrapSession | undefined) => {
      person = next
    },
    announce: (next: Phase) => {
      phase = next
      changes.call()
    },
    setStreamDown: (down: boolean) => {
      if (down === streamDown) return
      streamDown = down
      streamChanges.call()
    },

    hooks: {
      /** Undefined while it isn't known. */
      useSignedOut: () => useShared(() => (phase === 'signed-out' ? true : phase === 'signed-in' ? false : undefined)),
      useHydrating: () => useShared(() => phase === 'remembering'),
      useIsOperator: () => useShared(() => person?.isOperator === true),
      useNetwork() {
        const isDown = useSyncExternalStore(streamChanges.add, isStreamDown)
        return useOnline() && !isDown
      },
      useKeepTrying: keepTryingHook({ isDown: isStreamDown, subscribe: streamChanges.add }),
    },
  }
}

function listeners() {
  const all = new Set<() => void>()
  const add = (listener: () => void): Stop => {
    all.add(listener)
    return () => void all.delete(listener)
  }
  const call = () => {
    for (const listener of new Set(all)) listener()
  }
  return { add, call }
}
