import { useMemo, useSyncExternalStore } from 'react'
import { useSteady } from '#src/lib/use-steady.ts'
import { isLookedAt, onAttention } from '#src/places/presence/attention.ts'

/** How long a highlight stays before it fades. */
export const flashMs = 5320
/** How long it takes to fade. */
export const flashFadeMs = 320

type Phase = 'idle' | 'waiting' | 'on' | 'fading' | 'done'

type MentionFlashOptions = {
  readonly element: () => Element | null
  readonly onDone: () => void
  readonly onMs?: number
  readonly fadeMs?: number
}

/** Highlights a mention once somebody looks at it: when it is in view and they are there. */
export function createMentionFlash({ element, onDone, onMs = flashMs, fadeMs = flashFadeMs }: MentionFlashOptions) {
  let phase: Phase = 'waiting'
  let stop = () => {}

  const run = (tell: () => void) => {
    const enter = (next: Phase) => {
      stop()
      phase = next
      run(tell)
      tell()
    }
    const after = (ms: number, next: () => void) => {
      const timer = setTimeout(next, ms)
      stop = () => clearTimeout(timer)
    }
    stop = () => {}
    if (phase === 'waiting') stop = whenSeen(element(), () => enter('on'))
    else if (phase === 'on') after(onMs, () => enter('fading'))
    else if (phase === 'fading') {
      after(fadeMs, () => {
        enter('done')
        onDone()
      })
    }
  }
  return {
    read: () => phase,
    subscribe: (listener: () => void) => {
      run(listener)
      return () => stop()
    },
  }
}

function whenSeen(element: Element | null, seen: () => void): () => void {
  let isInView = false
  const check = () => {
    if (isInView && isLookedAt()) seen()
  }
  const observer = new IntersectionObserver(entries => {
    isInView = entries.at(-1)?.isIntersecting ?? false
    check()
  })
  if (element) observer.observe(element)
  const stopFollowing = onAttention(check)
  return () => {
    observer.disconnect()
    stopFollowing()
  }
}

const idle = { read: (): Phase => 'idle', subscribe: () => () => {} }

/** The highlight of a message that mentions this person unseen; a row without one costs nothing. */
export function useMentionFlash(id: string, active: boolean, onSeen: ((id: string) => void) | undefined): Phase {
  const { onDone } = useSteady({ onDone: () => onSeen?.(id) })
  const flash = useMemo(() => {
    const element = () => document.getElementById(`message-${id}`)
    return active ? createMentionFlash({ element, onDone }) : idle
  }, [id, active, onDone])
  return useSyncExternalStore(flash.subscribe, flash.read)
}
