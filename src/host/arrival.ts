import type { Key } from '#bridge/host.ts'
import { isUsable } from '#kit/behaviours/focusables.ts'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import type { Stop } from '#src/lib/listeners.ts'
import { onPageChange, whenThere } from '#src/lib/page-changes.ts'
import { lastStep, writtenField } from '#src/lib/steps.ts'
import { DIALOG } from '#src/lib/wait-here.ts'
import { getDraft, setDraft } from './drafts/drafts.ts'
import { besidePage, hasShortcut, makeTextHolder, type TextHolder } from './text-holder.ts'

const FIELD = 'textarea, [contenteditable="true"]'
const COVER = `:is(${DIALOG}, [role="menu"]):not([data-closed])`
/** What closes may take the focus along or give it back, and a key may be a change of mind. */
const TURNS = ['focusin', 'focusout', 'keydown', 'compositionend'] as const
/** Whatever takes the focus away so often needs it. */
const MAX_TRIES = 20
/** A place that hides its field for so long has none for this person. */
const MAX_HIDDEN_MS = 1_000
/** A dialog moves the focus into itself within so long. */
const MAX_OPENING_MS = 1_000

/** Somebody waits for a field that isn't there yet. */
type Arrival = {
  /** Unknown while the backend makes it, and for a dialog. */
  place?: string
  /** They see the draft, and go on with it. */
  readonly goesOn?: boolean
  /** They can't know yet where they are, so nothing is sent there. */
  isBlind?: boolean
  /** Whoever takes another one has changed their mind. */
  step: Event
  /** Takes the keys until the field is there. */
  readonly holder: TextHolder
  /** The popup that is there already and waits for its content. It would close if the focus were elsewhere. */
  readonly popup?: Element | null | undefined
  /** Gets the focus back from whoever gives up. */
  readonly from: Element | null
  tries: number
}

let awaited: Arrival | undefined
let stopWatching: Stop | undefined
let patience: ReturnType<typeof setTimeout> | undefined

/** What was written for places that couldn't be made, by the dialog in which somebody may try again. */
const unplaced = new WeakMap<Element, TextHolder>()

/** For the part of the page in which one writes to a place, which is known by the key of its draft. */
export const writesTo = (place: string | undefined) => ({ 'data-writes-to': place })

/**
 * Leads somebody to the place that they asked for: its field gets the focus, once, behind what is there already. What they
 * write before it shows is held for it, also what they wrote for `from`, which only leads on here. Whoever is in the
 * middle of a text elsewhere stays with that.
 */
export function arriveAt(place: string | Promise<string | undefined>, from?: string): void {
  look() // whoever has gone on waits no more
  if (awaited ? awaited.place === undefined : writtenField()?.isConnected) return
  if (awaited && ![place, from].includes(awaited.place)) keepText(awaited)
  const arrival = awaited ?? setOut()
  arrival.place = typeof place === 'string' ? place : undefined
  look()
  if (typeof place === 'string') return
  const settle = (known?: string) => {
    arrival.place = known
    if (arrival !== awaited) keepText(arrival)
    else if (known !== undefined) look()
    // The button that led here may be disabled until its work is over.
    else whenThere(() => !arrival.from?.matches(':disabled'), giveUp)
  }
  place.then(settle, () => settle()) // whoever asked for it says why it failed
}

const first = Promise.withResolvers<string | undefined>()

/** The workspace is there, and leads to its first place. */
export const reachFirstPlace = first.resolve

/** Holds what somebody writes while the page starts. Nobody else hears their shortcuts by then, so they wait, too. */
export function awaitFirstPlace(keys: readonly Key[] = []): void {
  arriveAt(first.promise)
  const arrival = awaited
  if (!arrival) return
  const { holder } = arrival
  arrival.isBlind = true
  for (const key of keys) holder.press(key)
  holder.field.addEventListener('keydown', event => {
    if (lastStep() === arrival.step || !hasShortcut(event)) return
    holder.keepKey(event)
    arrival.step = lastStep()
  })
}

/** The way to a place has ended where nobody writes, or the way to anywhere. */
export function endArrival(place = awaited?.place): void {
  if (awaited?.place === place) giveUp()
}

/**
 * Holds what somebody writes for a dialog that they opened, until the result is called because it is there: its field
 * gets the text with the focus. `stand` stands where it will be.
 */
export function holdForDialog(stand: Element | null): Stop {
  if (awaited || writtenField()?.isConnected) return () => {}
  const arrival = setOut({ popup: stand?.closest(COVER) })
  look()
  return () => {
    if (arrival !== awaited) return
    giveUp() // what had the focus gets it back when the dialog closes
    const writeOn = ({ target }: FocusEvent) => {
      const isField = target instanceof HTMLElement && target.matches(':read-write') && target.closest(COVER)
      // A dialog selects what its field holds already, as soon as that has the focus.
      if (isField) queueMicrotask(() => void arrival.holder.giveTo(target))
    }
    document.addEventListener('focusin', writeOn, { once: true, signal: AbortSignal.timeout(MAX_OPENING_MS) })
  }
}

function setOut(more: Partial<Arrival> = {}): Arrival {
  const from = document.activeElement
  const dialog = from?.closest(COVER)
  const holder = (dialog && unplaced.get(dialog)) ?? makeTextHolder()
  for (const turn of TURNS) document.addEventListener(turn, lookSoon)
  stopWatching = onPageChange(look)
  awaited = { step: lastStep(), holder, from, tries: 0, ...more }
  return awaited
}

const lookSoon = () => queueMicrotask(look)

function look() {
  if (!awaited) return
  const { place, step, holder } = awaited
  if (lastStep() !== step) return giveUp()
  const part = partOf(place)
  const field = part && [...part.querySelectorAll<HTMLElement>(FIELD)].find(isUsable)
  if (!field || isCovered(field)) {
    if (part) patience ??= setTimeout(giveUp, MAX_HIDDEN_MS)
    sit(awaited)
  } else if (!holder.isComposing()) join(field, awaited) // an input method would lose what it has begun
}

const partOf = (place = '') => document.querySelector(`[data-writes-to="${CSS.escape(place)}"]`)

/** Whether somebody is in a dialog that is still open before the element. */
export function isCovered(field: Element): boolean {
  const cover = document.activeElement?.closest(COVER)
  return Boolean(cover && !cover.contains(field))
}

function sit(arrival: Arrival) {
  const { holder, place, popup } = arrival
  const active = document.activeElement
  if (active === holder.field) return
  const cover = popup ?? active?.closest(COVER)
  // Who waits for a place that is being made does so in the dialog. Others may have to see there what they wrote.
  if (cover && place !== undefined) return keepText(arrival)
  if (arrival.tries++ > MAX_TRIES) return giveUp()
  ;(cover ?? besidePage()).append(holder.field)
  holder.field.focus({ preventScroll: true })
}

function join(field: HTMLElement, { place = '', goesOn, isBlind, holder }: Arrival) {
  field.focus({ preventScroll: true })
  end()
  if (field instanceof HTMLTextAreaElement) {
    field.setSelectionRange(field.value.length, field.value.length)
  } else {
    getSelection()?.selectAllChildren(field)
    getSelection()?.collapseToEnd()
  }
  void holder.giveTo(field, !isBlind && (goesOn || !getDraft(place)))
}

function giveUp() {
  if (!awaited) return
  const arrival = awaited
  const { holder, from, place, isBlind } = arrival
  const hadFocus = document.activeElement === holder.field
  const cover = holder.field.closest(COVER)
  if (cover && place === undefined) unplaced.set(cover, holder)
  if (isBlind && place === undefined) holder.take() // it may have been for a sign-in, such as a password
  end()
  keepText(arrival)
  // A popup that is still open closes when the focus leaves it.
  const home = cover?.contains(from) === false ? cover : from
  if (hadFocus && home instanceof HTMLElement && isUsable(home)) home.focus()
}

function end() {
  awaited?.holder.field.remove()
  awaited = undefined
  clearTimeout(patience)
  patience = undefined
  for (const turn of TURNS) document.removeEventListener(turn, lookSoon)
  stopWatching?.()
}

function keepText({ place, goesOn, holder }: Arrival) {
  if (place === undefined) return // it may be made yet
  const text = holder.take()
  const part = partOf(place)
  if (!text) return
  if (part && !part.querySelector('textarea, [contenteditable]'))
    return void defaultToaster('You can’t write here, so what you typed is gone.')
  setDraft(place, [getDraft(place), text].filter(Boolean).join(goesOn ? '' : ' '))
}

/** Goes on holding the text of somebody whose field goes away under their hands. */
function keepWriter({ target }: FocusEvent) {
  if (!(target instanceof Element) || target !== writtenField() || target.closest(COVER)) return
  const place = target.closest<HTMLElement>('[data-writes-to]')?.dataset.writesTo
  if (place === undefined) return
  queueMicrotask(() => {
    const isLost = document.activeElement === document.body
    if (!isLost || target !== writtenField() || isUsable(target)) return
    setOut({ place, goesOn: true })
    look()
  })
}

document.addEventListener('focusout', keepWriter)
