import { useSyncExternalStore } from 'react'
import { tryAgain } from '#live/try-again.ts'
import { createListeners } from '#src/lib/listeners.ts'
import { stepOutside } from '#src/lib/steps.ts'
import { useKeepTrying } from './keep-trying.ts'
import { useOnline } from './page-state.ts'
import type { BootstrapSession } from './session-person.ts'

/** `remembering`: the store is asked who was signed in last. */
type Phase = 'undecided' | 'remembering' | 'signed-in' | 'signed-out'

/** Who is signed in and whether the live stream is down, with the hooks through which screens follow both. */
export function createSessionState() {
  let person: BootstrapSession | undefined
  let phase: Phase = 'undecided'
  let streamDown = false
  const changes = createListeners()
  const streamChanges = createListeners()

  const useShared = <Value>(read: () => Value) => useSyncExternalStore(changes.add, read)
  const isStreamDown = () => streamDown

  return {
    phase: () => phase,
    person: () => person,
    /** Screens hear of another person with the next announcement. */
    setPerson: (next: BootstrapSession | undefined) => {
      if (person && !next) stepOutside() // what they are writing is still theirs
      person = next
    },
    announce: (next: Phase) => {
      // What is typed now, such as a password, isn't meant for the field that goes with its screen. At a first start
      // nobody is remembered, and nothing changes on the screen.
      if (next !== 'signed-in' && phase !== 'remembering') stepOutside()
      phase = next
      changes.tell()
    },
    setStreamDown: (down: boolean) => {
      if (down === streamDown) return
      streamDown = down
      streamChanges.tell()
      if (!down) tryAgain()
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
      useKeepTrying,
    },
  }
}
