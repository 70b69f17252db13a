import { isUsable } from '#kit/behaviours/focusables.ts'
import { matchShortcut } from '#kit/behaviours/match-shortcut.ts'
import { isApple } from '#kit/core/input/page.ts'
import { afterNextFrame } from '#kit/core/state/later.ts'
import { onPageChange } from '#src/lib/page-changes.ts'
import type { Stop } from '#src/lib/listeners.ts'
import { HOLDS_TEXT, lastStep, writtenField } from '#src/lib/steps.ts'
import { DIALOG } from '#src/lib/wait-here.ts'
import { getDraft, newText, setDraft, type TextPlace } from './drafts/drafts.ts'
import { keepText } from './drafts/text-records.ts'

const FIELD = 'textarea, [contenteditable="true"]'
const COVER = `:is(${DIALOG}, [role="menu"]):not([data-closed])`
/** Has letters of its own. */
const TAKES_LETTERS = `:read-write, select, [role="listbox"], [aria-haspopup="listbox"], ${COVER}`
/** Belongs to a place. */
const PLACED = '[data-writes-to], [data-writes-below]'
/** A menu that closes moves the focus, a key may be a change of mind, and an input method has to finish its word. */
const TURNS = ['focusin', 'keydown', 'compositionend'] as const

/** Something that takes the focus away so often needs it. */
const MAX_LOSSES = 20

/** Somebody is on the way to a field that isn't there yet. */
type Arrival = {
  /** Unknown while it is being made, and at a start. */
  readonly place: TextPlace | undefined
  /** What the field's draft said before. */
  readonly draft: string
  /** After another one, the person waits for something else. */
  readonly step: Event
  /** Gets the focus back when there is no field. */
  readonly from: Element | null
  /** Typed before the person went elsewhere, for a place that wasn't known by then. */
  unplaced: string
  losses: number
}

let arrival: Arrival | undefined
let stopWatching: Stop | undefined
let isComposing = false

/** Takes what is typed on the way. */
const unseen = document.createElement('textarea')
unseen.ariaLabel = 'Opening…'
unseen.tabIndex = -1
for (const name of [HOLDS_TEXT, 'data-agent-hidden', 'data-follow-ignore']) unseen.setAttribute(name, '')
unseen.style.cssText =
  'position: fixed; inset: 0 auto auto 0; width: 1px; height: 1px; opacity: 0; pointer-events: none'
unseen.addEventListener('input', write)
unseen.addEventListener('keydown', event => {
  if (event.key === 'Enter' && !unseen.value) event.preventDefault() // the second one of an impatient hand
})
unseen.addEventListener('compositionstart', () => (isComposing = true))
unseen.addEventListener('compositionend', () => (isComposing = false))

/** Has it outside of dialogs. If it came and went in the body itself, the browser would restyle the whole page. */
const beside = document.createElement('div')
beside.style.cssText = `${unseen.style.cssText}; contain: strict`

/** For the part of the page in which one writes to a place, which is known by the key of its draft. */
export const writesTo = (place: TextPlace | undefined) => ({ 'data-writes-to': place })

/**
 * For the pane around that part. Whoever has pressed something there, such as a picture, goes on writing below: the first
 * letter leads to the field, and still reaches it. Other keys, and a blank, are for what was pressed.
 */
export const writesBelow = (place: TextPlace | undefined) => ({ 'data-writes-below': place })

/**
 * Leads the person to the field of a place. What they type before it shows goes into its draft, and the field goes on
 * from there. Somebody in the middle of a text elsewhere stays with that.
 */
export function arriveAt(place: TextPlace | Promise<TextPlace | undefined>): void {
  if (typeof place === 'string') return void setOut(place)
  const own = awaitPlace(place)
  const settle = (made?: TextPlace) => {
    if (own === undefined || made === undefined) return
    if (own === arrival) setOut(made)
    else if (own.unplaced && isConversation(made)) keepText({ ...newText(made), text: own.unplaced, path: '' })
  }
  // A draft goes with the address at which it is begun, and that leads to the new place by the next task.
  place.then(
    made => setTimeout(settle, 0, made),
    () => {},
  )
}

/** Keeps what the person types until it is known where they will write. They get no further when the making fails. */
export function awaitPlace(making?: Promise<unknown>): Arrival | undefined {
  const own = setOut()
  // By then the form that asked for it can be used again.
  const fail = () => void afterNextFrame(() => own && own === arrival && endArrival())
  making?.then(made => made ?? fail(), fail)
  return own
}

/** The way ends where nobody writes. */
export function endArrival(place = arrival?.place): void {
  if (!arrival || arrival.place !== place) return
  const { from } = arrival
  const hadFocus = document.activeElement === unseen
  if (place === undefined) arrival.unplaced = unseen.value
  arrival = undefined
  isComposing = false // the end of it isn't heard any more
  unseen.value = ''
  unseen.remove()
  for (const turn of TURNS) document.removeEventListener(turn, lookSoon)
  stopWatching?.()
  if (hadFocus && from instanceof HTMLElement && isUsable(from)) from.focus()
}

/** Whether the person has just asked for the quick switcher or the search. What they type is for that, even if late. */
export const isSearching = (keys = 'ctrl+k cmd+k ctrl+f cmd+f'): boolean => {
  const step = lastStep()
  return step instanceof KeyboardEvent && matchShortcut(step, keys) !== undefined
}

function setOut(place?: TextPlace): Arrival | undefined {
  look() // ends the way of somebody who has changed their mind
  if (isSearching()) return undefined
  if (!arrival) {
    const written = writtenField()
    if (written && isUsable(written)) return undefined
    for (const turn of TURNS) document.addEventListener(turn, lookSoon)
    stopWatching = onPageChange(look)
  }
  if (arrival?.place !== undefined) unseen.value = ''
  const draft = place === undefined ? '' : getDraft(place)
  arrival = { place, draft, step: lastStep(), from: arrival?.from ?? document.activeElement, unplaced: '', losses: 0 }
  if (unseen.value) write()
  look()
  return arrival
}

/** Other texts replace a saved one, which a single letter would take the place of. */
const isConversation = (place: TextPlace) => !place.includes('/')

function write() {
  if (arrival?.place !== undefined && isConversation(arrival.place))
    setDraft(arrival.place, arrival.draft + unseen.value)
}

const lookSoon = () => queueMicrotask(look)

function look() {
  if (!arrival || isComposing) return
  const { place, step } = arrival
  if (lastStep() !== step) return endArrival()
  const part = place === undefined ? null : partOf(place)
  // A press that is just showing the part still has the focus.
  if (part?.closest('[hidden]') && document.activeElement === unseen) return endArrival()
  if (place !== undefined && (isCovered(part) || part?.closest('[inert]'))) return
  const field = fieldIn(part)
  if (field) {
    focusAtEnd(field)
    endArrival()
  } else if (part) {
    endArrival()
  } else if (document.activeElement !== unseen) {
    if (!beside.isConnected) document.body.append(beside)
    const home = document.activeElement?.closest(COVER) ?? beside
    if (unseen.parentElement !== home) home.append(unseen)
    if (arrival.losses > MAX_LOSSES) return
    unseen.focus({ preventScroll: true }) // in vain below a dialog that is opening
    if (document.activeElement === unseen) arrival.losses++
  }
}

const partOf = (place: TextPlace) => document.querySelector(`[data-writes-to="${CSS.escape(place)}"]`)

const fieldIn = (part: Element | null) => part && [...part.querySelectorAll<HTMLElement>(FIELD)].find(isUsable)

/** Whether the person is in a dialog that is open before the element. */
export function isCovered(element: Element | null): boolean {
  const cover = document.activeElement?.closest(COVER)
  return Boolean(cover && !cover.contains(element))
}

function focusAtEnd(field: HTMLElement) {
  field.focus({ preventScroll: true })
  if (field instanceof HTMLTextAreaElement) return field.setSelectionRange(field.value.length, field.value.length)
  getSelection()?.selectAllChildren(field)
  getSelection()?.collapseToEnd()
}

document.addEventListener('keydown', event => {
  if (event.defaultPrevented || !isLetter(event)) return
  // A press on plain words gives the focus to the nearest thing around them that can have it.
  const { target } = isPressedIn(event.target) ? lastStep() : event
  const around = target instanceof Element ? target.closest<HTMLElement>(`${TAKES_LETTERS}, ${PLACED}`) : null
  const place = around?.dataset.writesTo ?? around?.dataset.writesBelow
  if (place !== undefined) fieldIn(partOf(place))?.focus({ preventScroll: true })
})

function isPressedIn(focused: EventTarget | null): boolean {
  const step = lastStep()
  return step instanceof PointerEvent && focused instanceof Node && focused.contains(step.target as Node)
}

/** An input method names its keys so. On a Mac, some letters need the Alt key. */
const isLetter = ({ key, ctrlKey, metaKey, altKey }: KeyboardEvent) =>
  /^(?:\S|Process)$/u.test(key) && !ctrlKey && !metaKey && (!altKey || isApple())

/** Goes on for somebody whose field goes away under their hands. */
document.addEventListener('focusout', ({ target }) => {
  const part = target instanceof Element && target === writtenField() && target.closest<HTMLElement>('[data-writes-to]')
  if (!part || part.closest(COVER)) return
  queueMicrotask(() => {
    if (document.activeElement === document.body && target === writtenField() && !isUsable(target))
      setOut(part.dataset.writesTo)
  })
})
