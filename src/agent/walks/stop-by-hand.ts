import { useEffect, useEffectEvent } from 'react'
import { isComposing } from '#kit/core/parts/part-handlers.ts'
import { DIALOG } from '#src/lib/wait-here.ts'
import { botScreenSessions } from '../screen-tool/screen-stores.ts'
import { stopWalks } from './current-walk.ts'

const slots = (...names: readonly string[]) => names.map(name => `[data-slot="${name}"]`).join()
/** Where a person goes on writing, or answers the bot. */
const TALKING = slots('composer-dock', 'message-approval', 'bot-screen-notices', 'bot-screen-ask')
const BARS = slots('follow-bar', 'bot-walk-bar')
const MODIFIERS: ReadonlySet<string> = new Set(['Shift', 'Control', 'Alt', 'Meta'])
const WITH_ESCAPE_OF_THEIR_OWN = `${DIALOG}, [role="menu"], [role="listbox"], input, textarea, [contenteditable]`

const isIn = ({ target }: Event, places: string) => target instanceof Element && target.closest(places) !== null

/** The person takes over as soon as they do something themselves. */
export function useStopWalksByHand(isWalking: boolean) {
  useEffect(() => {
    if (!isWalking) return undefined
    const stop = () => stopWalks(botScreenSessions.get())
    const onKey = (event: KeyboardEvent) => {
      if (!event.isTrusted || MODIFIERS.has(event.key)) return
      const isEscape = event.key === 'Escape' && !isComposing(event)
      if (isEscape) event.stopPropagation()
      if (isEscape || !isIn(event, TALKING)) stop()
    }
    const onPress = (event: PointerEvent) => {
      if (event.isTrusted && !isIn(event, `${BARS}, ${TALKING}`)) stop()
    }
    window.addEventListener('keydown', onKey, { capture: true })
    window.addEventListener('pointerdown', onPress, { capture: true })
    return () => {
      window.removeEventListener('keydown', onKey, { capture: true })
      window.removeEventListener('pointerdown', onPress, { capture: true })
    }
  }, [isWalking])
}

/** Escape ends the following, where it ends nothing else. */
export function useStopFollowingByKey(isFollowing: boolean, onStop: () => void) {
  const stop = useEffectEvent(onStop)
  useEffect(() => {
    if (!isFollowing) return undefined
    const onKey = (event: KeyboardEvent) => {
      const isFree = event.isTrusted && !event.defaultPrevented && !isIn(event, WITH_ESCAPE_OF_THEIR_OWN)
      if (event.key === 'Escape' && isFree) stop()
    }
    window.addEventListener('keydown', onKey)
    return () => window.removeEventListener('keydown', onKey)
  }, [isFollowing])
}
