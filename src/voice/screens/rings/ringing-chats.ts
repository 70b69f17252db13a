import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { memberLook } from '#src/people/looks/member-look.ts'
import type { CallPerson } from '../../call/voice-target.ts'
import type { IncomingRing } from '../../transport/incoming-rings.ts'
import { showRingToast } from './ring-toast.tsx'

/** An older ring isn't shown any more. */
export const ringLifetimeMs = 30_000
/** How often the sound comes again. */
export const ringRepeatMs = 2_000

type RingingParts = {
  readonly playRing: () => void
  /** Hears which chats ring, for where the page isn't seen. */
  readonly tell: (rings: readonly IncomingRing[]) => void
  readonly answer: (dmId: string, from: CallPerson) => void
  /** Tells whoever calls. */
  readonly decline: (dmId: string) => void
}

const keyOf = ({ dmId, at }: IncomingRing) => `${dmId}:${at}`
const toastOf = ({ dmId }: IncomingRing) => `ring:${dmId}`

/** The chats that ring, each with its toast, and one sound for all. */
export function createRingingChats({ playRing, tell, answer, decline }: RingingParts) {
  let rings: readonly IncomingRing[] = []
  let currentChat: string | undefined
  let shownKey = ''
  let shown: ReadonlySet<string> = new Set()
  let timer: ReturnType<typeof setInterval> | undefined
  /** When each ring began, by this computer's clock. Nothing before the first lookup. */
  let begun: ReadonlyMap<string, number> | undefined
  /** A lookup that is under way still finds them. */
  const declined = new Set<string>()

  /** One that the last lookup didn't find has only just begun, whatever the backend's clock says. */
  const beginOf = (ring: IncomingRing) => begun?.get(keyOf(ring)) ?? (begun ? Date.now() : ring.at)

  function refresh(isRepeat = false): void {
    const live = rings.filter(ring => beginOf(ring) + ringLifetimeMs > Date.now() && ring.dmId !== currentChat)
    const key = live.map(keyOf).join(',')
    if (live.length > 0 && (isRepeat || key !== shownKey)) playRing()
    if (key !== shownKey) show(live, key)
  }

  function show(live: readonly IncomingRing[], key: string): void {
    shownKey = key
    tell(live)
    clearInterval(timer)
    if (live.length > 0) timer = setInterval(refresh, ringRepeatMs, true)
    const toasts = new Set(live.map(toastOf))
    for (const id of shown) if (!toasts.has(id)) defaultToaster.dismiss(id)
    shown = toasts
    for (const ring of live) {
      showRingToast({
        id: toastOf(ring),
        from: memberLook(ring.from),
        onAnswer: () => answer(ring.dmId, ring.from),
        onDecline: () => refuse(ring),
      })
    }
  }

  function refuse(ring: IncomingRing): void {
    declined.add(keyOf(ring))
    deliver(rings)
    decline(ring.dmId)
  }

  function deliver(found: readonly IncomingRing[]): void {
    rings = found.filter(ring => !declined.has(keyOf(ring)))
    begun = new Map(rings.map(ring => [keyOf(ring), beginOf(ring)]))
    refresh()
  }

  return {
    /** Takes the rings that there are now. */
    deliver,
    /** The chat whose call one is in rings no more. */
    setCurrentChat(dmId: string | undefined) {
      currentChat = dmId
      refresh()
    },
    stop() {
      deliver([])
      begun = undefined
    },
  }
}
