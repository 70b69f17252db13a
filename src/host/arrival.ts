import { isUsable } from '#kit/behaviours/focusables.ts'
import { HOLDS_TEXT, lastStep, onLeaving, writtenField } from '#src/lib/steps.ts'
import { getDraft, setDraft } from './drafts/drafts.ts'

const FIELD = 'textarea, [contenteditable="true"]'
const ANY_FIELD = 'textarea, [contenteditable]'
const COVER = ':is([role="dialog"], [role="alertdialog"], [role="menu"]):not([data-closed])'
/** A place that is there and shows no field for so long has none for this person. */
const MAX_HIDDEN_FRAMES = 60
/** A dialog moves the focus into itself within so long. */
const MAX_OPENING_MS = 1_000

type Arrival = {
  /** Unknown while the backend makes it. */
  place?: string
  /** Takes the keys until the place's own field is there. */
  readonly holder: HTMLTextAreaElement
  isComposing: boolean
  hiddenFrames: number
  /** The popup that is there already and waits for its content. It would close if the focus were elsewhere. */
  readonly popup?: Element | null | undefined
  /** Gets the focus back from whoever gives up. */
  readonly from: Element | null
}

let awaited: Arrival | undefined

/** What was written for places that couldn't be made, by the dialog in which somebody may try again. */
const unplaced = new WeakMap<Element, string>()

/** For the part of the page in which one writes to a place, which is known by the key of its draft. */
export const writesTo = (place: string | undefined) => ({ 'data-writes-to': place })

/**
 * Leads somebody to the place that they asked for: its field gets the focus, once, behind what is there already. Until
 * it shows, another field holds what they write. Whoever is in the middle of a text elsewhere stays with that. What was
 * written for `from`, which only leads on here, comes along.
 */
export function arriveAt(place: string | Promise<string | undefined>, from?: string): void {
  const written = writtenField()
  const isLedOn = from !== undefined && awaited?.place === from
  if (written && (written.isConnected || awaited) && !isLedOn) return
  if (typeof place === 'string') return void awaitField(place)
  const arrival = awaitField()
  const { holder } = arrival
  const dialog = holder.closest(COVER)
  if (dialog) holder.value ||= unplaced.get(dialog) ?? ''
  const settle = (known?: string) => {
    arrival.place = known
    if (arrival !== awaited) return keepText(arrival)
    if (known !== undefined) return
    if (dialog) unplaced.set(dialog, holder.value)
    giveUp()
  }
  place.then(settle, () => settle()) // whoever asked for it says why it failed
}

/** The way to a place has ended where nobody writes. Whoever has begun a text for it goes on. */
export function endArrival(place: string): void {
  if (awaited?.place === place && !writtenField()) giveUp()
}

/**
 * Leads somebody to a message that they asked for: it gets the focus as soon as it shows, and a screen reader says the
 * words. Who writes then does so in the field below.
 */
export function arriveAtMessage(id: string, words: string): void {
  let frames = MAX_HIDDEN_FRAMES
  const step = lastStep()
  const lookForRow = () => {
    if (writtenField() || lastStep() !== step) return
    const row = document.getElementById(`message-${id}`)
    if (row && !isCovered(row)) focusRow(row, words)
    else if (--frames > 0) requestAnimationFrame(lookForRow)
  }
  requestAnimationFrame(lookForRow)
}

/**
 * Holds what somebody writes for a dialog that they opened, until the result is called because it is there: its field
 * gets the text with the focus. `stand` stands where it will be.
 */
export function holdForDialog(stand: Element | null): () => void {
  if (awaited || writtenField()) return () => {}
  const arrival = awaitField(undefined, stand?.closest(COVER))
  return () => {
    const { value } = arrival.holder
    if (arrival !== awaited) return
    giveUp() // what had the focus gets it back when the dialog closes
    if (!value) return
    const writeOn = ({ target }: FocusEvent) => {
      const isField = target instanceof Element && target.matches(':read-write') && target.closest(COVER)
      // A dialog selects what its field holds already, as soon as that has the focus.
      if (isField) queueMicrotask(() => document.execCommand('insertText', false, value))
    }
    document.addEventListener('focusin', writeOn, { once: true, signal: AbortSignal.timeout(MAX_OPENING_MS) })
  }
}

function focusRow(row: HTMLElement, words: string) {
  giveUp()
  const write = ({ key, ctrlKey, metaKey, target }: KeyboardEvent) => {
    const field = row.closest('[data-mw-pane]')?.querySelector<HTMLElement>(`[data-writes-to] :is(${FIELD})`)
    if (target === row && key.length === 1 && key !== ' ' && !ctrlKey && !metaKey) field?.focus()
  }
  const leave = () => {
    for (const name of ['tabindex', 'role', 'aria-label']) row.removeAttribute(name)
    row.removeEventListener('keydown', write)
  }
  row.tabIndex = -1
  row.role = 'group'
  row.ariaLabel = words
  row.addEventListener('keydown', write)
  row.addEventListener('blur', leave, { once: true })
  row.focus({ preventScroll: true })
}

function awaitField(place?: string, popup?: Element | null): Arrival {
  if (awaited) {
    awaited.place = place // the first one has only led on
    return awaited
  }
  const from = document.activeElement
  const arrival = { place, holder: makeHolder(), isComposing: false, hiddenFrames: 0, popup, from }
  awaited = arrival
  // An input method would lose what it has begun.
  arrival.holder.addEventListener('compositionstart', () => (arrival.isComposing = true))
  arrival.holder.addEventListener('compositionend', () => (arrival.isComposing = false))
  document.addEventListener('focusin', sitSoon)
  document.addEventListener('focusout', sitSoon) // the dialog in which it sits may close
  sit()
  requestAnimationFrame(look) // by then its text is there, too
  return arrival
}

function makeHolder(): HTMLTextAreaElement {
  const holder = document.createElement('textarea')
  holder.ariaLabel = 'Opening…'
  holder.tabIndex = -1
  holder.setAttribute(HOLDS_TEXT, '')
  holder.setAttribute('data-agent-hidden', '')
  holder.setAttribute('data-follow-ignore', '')
  holder.addEventListener('keydown', event => {
    if (event.key !== 'Enter' || event.isComposing) return
    event.preventDefault() // nothing can be sent yet
    if (holder.value) holder.value += ' ' // but the next sentence begins a new word
  })
  holder.style.cssText =
    'position: fixed; inset: 0 auto auto 0; width: 1px; height: 1px; opacity: 0; pointer-events: none'
  return holder
}

/** Looks for the field until it is there or somebody gives up. */
function look() {
  if (!awaited) return
  const part = partOf(awaited.place)
  const field = part && [...part.querySelectorAll<HTMLElement>(FIELD)].find(isUsable)
  if (field && !awaited.isComposing && !isCovered(field)) return join(field, awaited)
  if (part && !field && awaited.hiddenFrames++ > MAX_HIDDEN_FRAMES) return giveUp()
  sit()
  requestAnimationFrame(look)
}

const partOf = (place = '') => document.querySelector(`[data-writes-to="${CSS.escape(place)}"]`)

/** Whether somebody is in a dialog that is still open. */
function isCovered(field: Element): boolean {
  const cover = document.activeElement?.closest(COVER)
  return Boolean(cover && !cover.contains(field))
}

/** A dialog that has led here gives the focus back when it closes. */
const sitSoon = () => queueMicrotask(sit)

function sit() {
  const active = document.activeElement
  if (!awaited || active === awaited.holder) return
  const { holder, place, popup } = awaited
  // Its field has the focus already: somebody was quicker than the next frame.
  if (active instanceof HTMLElement && active.matches(FIELD) && partOf(place)?.contains(active))
    return join(active, awaited)
  const cover = popup ?? active?.closest(COVER)
  // Who waits for a place that is being made does so in the dialog. Others may have to see there what they wrote.
  if (cover && place !== undefined) return keepText(awaited)
  ;(cover ?? document.body).append(holder)
  holder.focus({ preventScroll: true })
}

function join(field: HTMLElement, { holder }: Arrival) {
  end()
  field.focus({ preventScroll: true })
  if (field instanceof HTMLTextAreaElement) {
    field.setSelectionRange(field.value.length, field.value.length)
  } else {
    getSelection()?.selectAllChildren(field)
    getSelection()?.collapseToEnd()
  }
  // As if it were typed there: the field hears of it, and can undo it.
  if (holder.value) document.execCommand('insertText', false, holder.value)
  holder.remove()
  holder.value = '' // nor is it kept once more
}

function giveUp() {
  if (!awaited) return
  const arrival = awaited
  end()
  keepText(arrival)
  goBack(arrival)
}

/** The button that led here may be disabled until its work is over. Until then the holder keeps the focus for it. */
function goBack(arrival: Arrival, frames = MAX_HIDDEN_FRAMES) {
  const { holder, from } = arrival
  // A popup that is still open closes when the focus leaves it.
  const cover = holder.closest(COVER)
  const home = cover?.contains(from) === false ? cover : from
  if (document.activeElement === holder && home instanceof HTMLElement && home.isConnected) {
    if (home.matches(':disabled') && frames > 0) return void requestAnimationFrame(() => goBack(arrival, frames - 1))
    if (isUsable(home)) home.focus()
  }
  holder.remove()
}

function end() {
  awaited = undefined
  document.removeEventListener('focusin', sitSoon)
  document.removeEventListener('focusout', sitSoon)
}

function keepText({ place, holder }: Arrival) {
  if (place === undefined) return // it may be made yet
  const part = partOf(place)
  const isReadOnly = part && !part.querySelector(ANY_FIELD) // nobody would find it there
  if (holder.value && !isReadOnly) setDraft(place, getDraft(place) + holder.value)
  holder.value = ''
}

/** Goes on holding the text of somebody whose field goes away under their hands. */
function keepWriter({ target }: FocusEvent) {
  if (!(target instanceof Element) || target !== writtenField() || target.closest(COVER)) return
  const place = target.closest<HTMLElement>('[data-writes-to]')?.dataset.writesTo
  if (place === undefined) return
  queueMicrotask(() => {
    const isLost = document.activeElement === document.body
    if (isLost && target === writtenField() && !isUsable(target)) awaitField(place)
  })
}

onLeaving(giveUp)
document.addEventListener('focusout', keepWriter)
