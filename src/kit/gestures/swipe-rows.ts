import { createDragTracker } from '#kit/behaviours/drag-tracker.ts'
import { createVelocityTracker } from '#kit/behaviours/velocity.ts'
import { isRtl } from '#kit/core/input/page.ts'
import type { Attributes } from '#kit/core/parts/part.ts'
import { type Store, valueAt } from '#kit/core/state/store.ts'
import { createRowElements } from './row-elements.ts'
import { swipeKeyStep } from './swipe-key-step.ts'
import { opensAfterSwipe, signOf, swipedSide, swipeTo, type SwipeSide } from './swipe-offset.ts'

/** The row whose actions show. */
export type OpenSwipeRow = { readonly key: string; readonly side: SwipeSide }
/** The row that is being dragged. */
export type SwipeDraft = {
  readonly key: string
  readonly x: number
  readonly side: SwipeSide
  /** The row would be swiped away if it were released now. */
  readonly full: boolean
}
export type SwipeRowsOptions = {
  /** The state key of the open row. */
  readonly key: string
  /** The state key of the drag in progress. */
  readonly draft: string
  readonly disabled?: (key: string) => boolean
  /** Which part of the row's width makes a full swipe. */
  readonly fullSwipe?: () => number
  /** True when the full swipe was handled: the row closes. */
  readonly onFullSwipe?: (key: string, side: SwipeSide, details: { readonly event: PointerEvent }) => boolean | void
}

const START_PX = 8
const FULL_SWIPE = 0.6
/** What arrow keys stop at in the actions. */
const ACTION = 'button:not(:disabled), [href], [tabindex]'

/**
 * Lets the rows of a list show actions when they are swiped sideways. Rows need `touch-action: pan-y`, or the browser
 * takes the finger's moves for its own.
 */
export function createSwipeRows(
  { store, onDestroy }: { readonly store: Store; readonly onDestroy: (callback: () => void) => void },
  { key: openKey, draft: draftKey, disabled, fullSwipe, onFullSwipe }: SwipeRowsOptions,
) {
  const tracker = createDragTracker(onDestroy)
  const elements = createRowElements()
  let outside: AbortController | undefined
  onDestroy(() => outside?.abort())

  const openIn = (state: object) => (valueAt(state, openKey) as OpenSwipeRow | null | undefined) ?? null
  const draftIn = (state: object) => valueAt(state, draftKey) as SwipeDraft | null | undefined
  const openSide = (key: string, state: object = store.get()) => {
    const open = openIn(state)
    return open?.key === key ? open.side : undefined
  }
  const isRtlRow = (key: string) => {
    const row = elements.row(key)
    return row !== undefined && isRtl(row)
  }
  const offset = (state: object, key: string): number => {
    const draft = draftIn(state)
    if (draft?.key === key) return draft.x
    const side = openSide(key, state)
    return side ? signOf(side, isRtlRow(key)) * elements.width(key, side) : 0
  }

  const setOpen = (open: OpenSwipeRow | null) => {
    store.set({ [openKey]: open, [draftKey]: null })
    outside?.abort()
    if (open) outside = closeOnOutsidePress(open.key)
  }
  const closeOnOutsidePress = (key: string) => {
    const listening = new AbortController()
    const onPress = ({ isPrimary, target }: PointerEvent) => {
      const isInside = target instanceof Node && elements.row(key)?.contains(target)
      if (isPrimary && !isInside) close()
    }
    const document = elements.row(key)?.ownerDocument
    document?.addEventListener('pointerdown', onPress, { capture: true, signal: listening.signal })
    return listening
  }
  const actionsOf = (key: string, side: SwipeSide) => [
    ...(elements.actions(key, side)?.querySelectorAll<HTMLElement>(ACTION) ?? []),
  ]

  const show = (key: string, side: SwipeSide, { focus = false } = {}): boolean => {
    if (elements.width(key, side) === 0 || disabled?.(key)) return false
    setOpen({ key, side })
    if (focus) {
      // The attribute goes only with the next render, and until then nothing inside takes the focus.
      elements.actions(key, side)?.removeAttribute('inert')
      actionsOf(key, side)[0]?.focus()
    }
    return true
  }
  const close = ({ focus = false } = {}): boolean => {
    const open = openIn(store.get())
    if (!open) return false
    if (focus) elements.row(open.key)?.focus()
    setOpen(null)
    return true
  }

  const pointerdown = (down: PointerEvent, key: string, row: HTMLElement) => {
    if (!tracker.accepts(down) || disabled?.(key)) return
    const side = openSide(key)
    const isOnActions = side && down.target instanceof Node && elements.actions(key, side)?.contains(down.target)
    const start = offset(store.get(), key)
    const widths = { start: elements.width(key, 'start'), end: elements.width(key, 'end') }
    if (isOnActions || (start === 0 && widths.start === 0 && widths.end === 0)) return

    const rtl = isRtl(row)
    const velocity = createVelocityTracker()
    const follow = ({ timeStamp, clientX }: PointerEvent) => {
      velocity.add(timeStamp, clientX)
      const raw = start + clientX - down.clientX
      const toSide = swipedSide(raw, rtl)
      const rowWidth = row.getBoundingClientRect().width
      const fullAt = onFullSwipe && widths[toSide] > 0 ? (fullSwipe?.() ?? FULL_SWIPE) * rowWidth : undefined
      store.set({ [draftKey]: { key, side: toSide, ...swipeTo(raw, rowWidth, widths[toSide], fullAt) } })
    }
    const end = (event: PointerEvent, cancelled: boolean) => {
      const draft = draftIn(store.get())
      if (!draft || disabled?.(key)) return setOpen(null)
      if (draft.full && !cancelled && onFullSwipe?.(key, draft.side, { event })) return setOpen(null)
      const speed = cancelled ? 0 : velocity.velocity(event.timeStamp)
      setOpen(opensAfterSwipe(draft.x, speed, widths[draft.side]) ? { key, side: draft.side } : null)
    }

    velocity.add(down.timeStamp, down.clientX)
    tracker.startOnMove(row, down, {
      pick: event => {
        const x = event.clientX - down.clientX
        const y = event.clientY - down.clientY
        if (Math.hypot(x, y) < START_PX) return undefined
        if (Math.abs(y) >= Math.abs(x)) return false
        follow(event)
        return true
      },
      onMove: ({ event }) => follow(event),
      onEnd: end,
      onTap: () => side && close(),
    })
  }

  /** Whether the key did something. */
  const keydown = (event: KeyboardEvent, key: string): boolean => {
    if (event.defaultPrevented || event.altKey || event.ctrlKey || event.metaKey || event.shiftKey) return false
    const side = openSide(key)
    const handled = side && event.key === 'Escape' ? close({ focus: true }) : moveByArrow(event.key, key, side)
    if (handled) event.preventDefault()
    return handled
  }
  const moveByArrow = (arrow: string, key: string, side: SwipeSide | undefined): boolean => {
    if (arrow !== 'ArrowLeft' && arrow !== 'ArrowRight') return false
    const way = arrow === 'ArrowRight' ? 1 : -1
    const rtl = isRtlRow(key)
    if (!side) return show(key, swipedSide(way, rtl), { focus: true })
    const actions = actionsOf(key, side)
    const focused = actions.findIndex(action => action === action.ownerDocument.activeElement)
    const step = swipeKeyStep({ way, rtl, slid: signOf(side, rtl), focused, count: actions.length })
    if (step === 'close') return close({ focus: true })
    if (step === undefined) return false
    actions[step]?.focus()
    return true
  }

  return {
    open: () => openIn(store.get()),
    offset,
    contentAttrs: (state: object, key: string): Attributes => {
      const x = offset(state, key)
      const draft = draftIn(state)
      const isDragged = draft?.key === key
      return {
        style: `--swipe-x:${x}px`,
        'data-swipe': x === 0 ? null : swipedSide(x, isRtlRow(key)),
        'data-swiping': isDragged ? '' : null,
        'data-full': isDragged && draft.full ? '' : null,
      }
    },
    actionsAttrs: (state: object, key: string, side: SwipeSide): Attributes => ({
      'data-side': side,
      inert: openSide(key, state) === side ? null : '',
    }),
    bindRow: elements.bindRow,
    bindActions: elements.bindActions,
    show,
    close,
    pointerdown,
    keydown,
  }
}
