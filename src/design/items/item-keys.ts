import type { KeyboardEvent } from 'react'
import { focusables } from '#kit/behaviours/focusables.ts'
import { matchShortcut } from '#kit/behaviours/match-shortcut.ts'
import { isPrintableKey } from '#kit/behaviours/typeahead.ts'
import { lastPointed } from '#kit/core/input/modality.ts'

/** What a key such as "shift+x" does now, if anything. */
type ItemKeys = Readonly<Record<string, (() => unknown) | false>>

/** Others, such as a select, take letters themselves. */
const PLAIN = 'button:not([aria-haspopup]), a'

/** The letters that mean something in some list. Any other is the beginning of a text. */
const LETTERS = 'j k x shift+x a s e'
/** A pause this long ends one: whoever has written nothing for so long has looked up. */
const PAUSE_MS = 2000
/** When somebody last wrote here, as if this were the field for their message. */
let wroteAt = -Infinity

/** In an item of a list, J leads to the next one and K to the one before; the item may have keys of its own. */
export function onItemKey(event: KeyboardEvent<HTMLElement>, keys: ItemKeys = {}): void {
  const { currentTarget, nativeEvent, target } = event
  const isFree = target instanceof Element && target.matches(PLAIN) && !currentTarget.closest('[data-moving]')
  if (event.defaultPrevented || !isFree) return
  // After a press elsewhere, such as on a card's "Close", the focus came back by itself and doesn't show.
  const pointed = lastPointed()
  const isElsewhere = pointed instanceof Node && !currentTarget.contains(pointed)
  if (isOfText(nativeEvent, isElsewhere || !matchShortcut(nativeEvent, LETTERS))) return
  const step = matchShortcut(nativeEvent, 'j k')
  if (step) {
    event.preventDefault()
    const item = currentTarget.closest('li, [role="listitem"]')
    const next = step === 'j' ? item?.nextElementSibling : item?.previousElementSibling
    if (next) focusables(next)[0]?.focus()
    return
  }
  const key = matchShortcut(nativeEvent, Object.keys(keys).join(' '))
  const act = key && keys[key]
  if (!act) return
  event.preventDefault()
  if (!event.repeat) act()
}

/** Whether somebody types a letter as if this were the field for their message: the first one of a text, or one after it. */
export function isOfText(event: globalThis.KeyboardEvent, isFirst: boolean): boolean {
  const isLetter = isPrintableKey(event) && event.key !== ' '
  if (!isLetter || !(isFirst || event.timeStamp - wroteAt < PAUSE_MS)) return false
  wroteAt = event.timeStamp
  return true
}
