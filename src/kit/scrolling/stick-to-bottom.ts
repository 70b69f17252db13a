import { isTextEntry } from '#kit/core/input/page.ts'
import { shallowEqual } from '#kit/core/state/equality.ts'
import { createListeners } from '#src/lib/listeners.ts'
import { anchorAt, findReadingAnchor, type ReadingAnchor, shiftOfAnchor } from './reading-anchor.ts'
import { scrollsUpInside } from './scrolls-up-inside.ts'
import { watchContent } from './watch-content.ts'

export type StickToBottomState = {
  /** Whether the view scrolls to the end whenever the content changes. */
  readonly following: boolean
  readonly atBottom: boolean
  /** Something came in below while the person was reading further up. */
  readonly unseen: boolean
}
export type StickToBottomOptions = {
  /** Whether it begins by following. */
  readonly initial?: boolean
  /** This near to the end, in pixels, counts as at the end. */
  readonly threshold?: number
  /** Whether what is read further up stays in its place. A virtual list on the same element sees to that itself. */
  readonly keepsPlace?: boolean
  readonly onChange?: (state: StickToBottomState) => void
}
export type StickToBottom = ReturnType<typeof createStickToBottom>

const LEAVING_KEYS = new Set(['ArrowUp', 'PageUp', 'Home'])

/** Keeps a log at its newest end while the person reads there, and what they read further up in its place. */
export function createStickToBottom(options: StickToBottomOptions = {}) {
  const { initial = true, threshold = 24, keepsPlace = true, onChange } = options
  let state: StickToBottomState = { following: initial, atBottom: true, unseen: false }
  const listeners = createListeners()
  let scroller: HTMLElement | undefined
  /** Where the last scroll of our own leads. */
  let expected: number | undefined
  /** The position and the height of the content as they were last seen. */
  let seen = { top: 0, height: 0 }
  /** How far from the end the view stays when rows come in above. */
  let keptDistance: number | undefined
  let anchor: ReadingAnchor | undefined
  /** The row that was asked for, and the position that shows it. Until the person does something there, it stays in view. */
  let goal: (ReadingAnchor & { readonly top: number }) | undefined
  /** The person has begun to scroll up: near the end the first pixels of that would count as being back. */
  let isLeaving = false

  const change = (patch: Partial<StickToBottomState>) => {
    const next = { ...state, ...patch }
    if (next.atBottom) next.unseen = false
    if (shallowEqual(state, next)) return
    state = next
    onChange?.(state)
    listeners.tell()
  }
  const isNearEnd = (element: HTMLElement) => distanceToEnd(element) <= threshold
  const captureAnchor = (element: HTMLElement) => {
    anchor = keepsPlace && !state.following ? findReadingAnchor(element) : undefined
  }
  const moveTo = (element: HTMLElement, top: number) => {
    expected = Math.max(0, Math.round(top))
    element.scrollTop = expected
  }
  const jump = (element: HTMLElement, behavior?: ScrollBehavior) => {
    const end = element.scrollHeight - element.clientHeight
    if (behavior !== 'smooth') return moveTo(element, end)
    expected = end
    element.scrollTo({ top: end, behavior })
  }
  const leave = () => {
    isLeaving = true
    change({ following: false, atBottom: scroller ? isNearEnd(scroller) : state.atBottom })
    if (scroller) captureAnchor(scroller)
  }

  const leadTo = (element: HTMLElement, row: Element, behavior: ScrollBehavior) => {
    const at = anchorAt(element, row)
    const middle = at.offset - (element.clientHeight - row.clientHeight) / 2
    goal = { ...at, top: Math.max(0, Math.min(middle, element.scrollHeight - element.clientHeight)) }
    element.scrollTo({ top: goal.top, behavior })
  }
  /** Rows that come late move the one that was asked for, or have it drawn anew. */
  const followGoal = (element: HTMLElement, { row, offset, top }: NonNullable<typeof goal>) => {
    const now = element.contains(row) ? row : row.id && element.querySelector(`#${CSS.escape(row.id)}`)
    if (!now) goal = undefined
    else if (Math.abs(anchorAt(element, now).offset - offset) >= 1)
      leadTo(element, now, Math.abs(seen.top - top) <= 1 ? 'instant' : 'smooth')
  }
  /** Moves the view with the row that is being read. */
  const followAnchor = (element: HTMLElement) => {
    const shift = anchor ? shiftOfAnchor(element, anchor) : 0
    if (Math.abs(shift) < 1) return
    // The browser has moved the view, because the content below became too short.
    const isCutOff = distanceToEnd(element) < 1 && element.scrollTop < seen.top
    moveTo(element, (isCutOff ? seen.top : element.scrollTop) + shift)
  }
  const onContent = (element: HTMLElement) => {
    let isUnseen = false
    if (keptDistance !== undefined && element.scrollHeight !== seen.height) {
      moveTo(element, element.scrollHeight - element.clientHeight - keptDistance)
      keptDistance = undefined
    } else if (state.following) jump(element)
    else {
      if (goal) followGoal(element, goal)
      else followAnchor(element)
      // What came in above has moved the view as far as it has lengthened the content.
      isUnseen = element.scrollHeight - element.scrollTop > seen.height - seen.top + 1
    }
    seen = { top: element.scrollTop, height: element.scrollHeight }
    captureAnchor(element)
    change({ atBottom: isNearEnd(element), unseen: isUnseen || state.unseen })
  }

  const onScroll = (element: HTMLElement) => {
    const { scrollTop } = element
    const atBottom = isNearEnd(element)
    // Something else has moved the view.
    if (goal && Math.abs(scrollTop - goal.top) > Math.abs(seen.top - goal.top) + 1) goal = undefined
    if (!atBottom || scrollTop > seen.top) isLeaving = false
    let { following } = state
    if (expected !== undefined && Math.abs(scrollTop - expected) <= 1) {
      if (atBottom) expected = undefined
    } else if (atBottom) following ||= !isLeaving
    // While the content changes, a list moves the view as well.
    else if (scrollTop < seen.top - 1 && element.scrollHeight === seen.height) following = false
    seen = { ...seen, top: scrollTop }
    change({ following, atBottom })
    captureAnchor(element)
  }
  const onIntent = (event: Event, element: HTMLElement) => {
    goal = undefined
    if (element.scrollHeight <= element.clientHeight) return
    const isUp = leadsUp(event) && !scrollsUpInside(event.target, element)
    if (isUp || event.type === 'touchmove') expected = undefined
    // Further up, the scroll events tell enough.
    if (isUp && (state.following || state.atBottom)) leave()
  }

  return {
    get: () => state,
    subscribe: listeners.add,
    /** Takes over an element that scrolls; the result lets it go. */
    connect: (element: HTMLElement): (() => void) => {
      const listening = new AbortController()
      const passive = { passive: true, signal: listening.signal }
      const whileConnected =
        <Args extends unknown[]>(act: (...args: Args) => void) =>
        (...args: Args) => {
          if (element === scroller) act(...args)
        }
      scroller = element
      element.style.setProperty('overflow-anchor', 'none')
      const stopWatching = watchContent(
        element,
        whileConnected(() => onContent(element)),
      )
      // A list on the same element answers the event by rendering rows; the position must be known before that.
      element.addEventListener(
        'scroll',
        whileConnected(({ target }) => target === element && onScroll(element)),
        { ...passive, capture: true },
      )
      const onIntentOf = whileConnected((event: Event) => onIntent(event, element))
      element.addEventListener('wheel', onIntentOf, passive)
      element.addEventListener('touchmove', onIntentOf, passive)
      element.addEventListener('keydown', onIntentOf, passive)
      element.addEventListener('pointerdown', () => (goal = undefined), passive)
      if (state.following) jump(element)
      seen = { top: element.scrollTop, height: element.scrollHeight }
      return () => {
        stopWatching()
        listening.abort()
        if (element !== scroller) return
        scroller = undefined
        anchor = undefined
        goal = undefined
      }
    },
    /** Scrolls to the end and follows it. */
    scrollToBottom: ({ behavior }: { readonly behavior?: ScrollBehavior } = {}) => {
      isLeaving = false
      goal = undefined
      change({ following: true })
      if (scroller) jump(scroller, behavior)
    },
    /** Stops following, also where a scroll that has just been made ends at the end. */
    release: () => {
      if (scroller) seen = { ...seen, top: scroller.scrollTop }
      leave()
    },
    /** Scrolls smoothly to a row, and keeps it in view until the person does something there. */
    show: (row: Element) => {
      leave()
      if (scroller) leadTo(scroller, row, 'smooth')
    },
    /** To be called right before rows come in above the others. */
    prepend: () => {
      if (scroller) keptDistance = seen.height - scroller.clientHeight - scroller.scrollTop
    },
  }
}

const distanceToEnd = ({ scrollHeight, clientHeight, scrollTop }: HTMLElement) =>
  scrollHeight - clientHeight - scrollTop

function leadsUp(event: Event): boolean {
  if (event instanceof WheelEvent) return event.deltaY < 0
  if (!(event instanceof KeyboardEvent) || event.defaultPrevented || !LEAVING_KEYS.has(event.key)) return false
  return !(event.target instanceof Element && isTextEntry(event.target))
}
