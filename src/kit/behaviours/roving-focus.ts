import { queueFlush } from '#kit/core/state/flush-queue.ts'
import { createOrderedRegistry } from '#kit/core/parts/ordered-registry.ts'
import { deepActiveElement, isRtl } from '#kit/core/input/page.ts'
import { onPartProps, Part } from '#kit/core/parts/part.ts'
import type { Store } from '#kit/core/state/store.ts'
import { createFocusRequest, hasFocus, isNothingFocused, takesFocus } from './focus-request.ts'
import { stepIndex } from './list-steps.ts'
import { arrowStep } from './roving-keys.ts'
import type { Around, RovingItem, RovingOptions, RovingPart, Stops } from './roving-options.ts'
import { createRovingStop } from './roving-stop.ts'

export type RovingFocus<P extends RovingPart, S> = {
  readonly bind: (element: HTMLElement, part: P) => () => void
  readonly tabIndex: (state: S, part: P) => '0' | '-1'
  /** Handles a key on an item; tells where it led. */
  readonly keydown: (
    event: KeyboardEvent,
    element: HTMLElement,
  ) => { readonly key: string; readonly from: string; readonly shift: boolean } | undefined
  /** The items that can have the focus, in the order of the document. */
  readonly items: () => readonly RovingItem<P>[]
  /** Focuses an item, or the tab stop. */
  readonly focus: (key?: string) => void
  readonly remember: (key: string) => void
  readonly check: () => void
  /** Where the tab stop would go if the items that match were preferred. */
  readonly stopFor: (isPreferred: (part: P) => boolean) => string | undefined
}

const stops = new WeakMap<Element, () => HTMLElement | undefined>()

/** The tab stop of the group that the element belongs to. */
export const rovingStopOf = (element: Element): HTMLElement | undefined => stops.get(element)?.()

/** Makes a group of items one tab stop, in which keys move the focus. */
export function createRovingFocus<Key extends string, P extends RovingPart, S extends Stops<Key>>(
  context: { readonly store: Store<S>; onDestroy(callback: () => void): void },
  options: RovingOptions<Key, P, S>,
): RovingFocus<P, S> {
  const registry = createOrderedRegistry<RovingItem<P>>()
  const stop = createRovingStop<Key, P>(context.store, options, registry, () => queueCheck())
  const request = createFocusRequest(key => stop.item(key)?.el)
  const move = options.move ?? moveByArrows(options)
  /** The element that has the focus, or had it until it was removed. */
  let focused: HTMLElement | undefined
  /** The last item that went while it had the focus; its element may be taken over under another key. */
  let left: { readonly key: string; readonly el: HTMLElement } | undefined
  let claimant: string | undefined
  let haveItemsChanged = false

  const check = () => {
    const awaited = request.key()
    if (awaited === undefined || stop.item(awaited)) stop.check()
  }
  const settle = () => {
    if (focused?.isConnected && !hasFocus(focused)) focused = undefined
    check()
    request.attempt()
    if (!haveItemsChanged) return
    haveItemsChanged = false
    options.onItemsChange?.()
  }
  const queueCheck = () => queueFlush(settle)
  const itemsChanged = () => {
    haveItemsChanged = true
    queueCheck()
  }
  const ask = (key: string, from: Element | null) => {
    const takeBack = stop.lend(key)
    request.start(key, from, () => {
      takeBack()
      check()
    })
  }
  const takeOver = (key: string) => {
    request.end()
    stop.set(key)
  }
  /** The focus waits for the item to be rendered again, or goes on with its element under another key. */
  const leaveFocused = ({ key, el }: RovingItem<P>) => {
    const successor = registry.list().find(item => item.el === el)
    if (successor) return takeOver(successor.key)
    left = { key, el }
    ask(key, el)
  }

  context.onDestroy(() => {
    stop.end()
    request.end()
  })
  return {
    bind: (el, part) => {
      const item = { key: part.key, el, part }
      const onFocus = () => {
        focused = el
        if (stop.remembers()) stop.set(item.key)
        else queueCheck()
      }
      const onBlur = ({ relatedTarget }: FocusEvent) => {
        if (!registry.list().some(other => other.el === relatedTarget)) queueCheck()
      }
      const stopElement = () => stop.item(stop.key())?.el
      const remove = registry.add(item)
      const stopProps = part instanceof Part ? onPartProps(part, queueCheck) : undefined
      el.addEventListener('focus', onFocus)
      el.addEventListener('blur', onBlur)
      stops.set(el, stopElement)
      if (left?.el === el && left.key === request.key()) takeOver(item.key)
      itemsChanged()
      return () => {
        const hadFocus = focused === el && (hasFocus(el) || isNothingFocused())
        remove()
        stopProps?.()
        el.removeEventListener('focus', onFocus)
        el.removeEventListener('blur', onBlur)
        if (stops.get(el) === stopElement) stops.delete(el)
        itemsChanged()
        if (hadFocus && stop.key() === item.key && request.key() === undefined) leaveFocused(item)
      }
    },
    tabIndex: (state, part) => {
      const current = state[options.key]
      if (current !== null) return current === part.key ? '0' : '-1'
      const claims = options.claims ?? (() => !options.disabled?.(part) && (options.focusable?.(part) ?? true))
      if (claimant === undefined && claims(state, part)) claimant = part.key
      return claimant === part.key ? '0' : '-1'
    },
    keydown: (event, element) => {
      const items = stop.items()
      const from = items.find(({ el }) => el === element)
      if (event.defaultPrevented || event.altKey || !from) return undefined
      const key = move(event, { from, items, rtl: isRtl(element) })
      if (key === undefined) return undefined
      event.preventDefault()
      const target = stop.item(key)
      if (!target || (target !== from && !takesFocus(target.el))) ask(key, element)
      return { key, from: from.key, shift: event.shiftKey }
    },
    items: stop.items,
    focus: key => {
      const item = key === undefined ? (stop.item(stop.key()) ?? stop.items()[0]) : stop.item(key)
      if (item && takesFocus(item.el)) return
      const wanted = key ?? item?.key
      if (wanted !== undefined) ask(wanted, deepActiveElement(document))
    },
    remember: key => {
      if (stop.remembers()) stop.set(key)
    },
    check,
    stopFor: isPreferred =>
      stop.items().some(({ part }) => isPreferred(part)) ? stop.choose(isPreferred)?.key : undefined,
  }
}

/** Arrow keys, Home and End, along the group's orientation. */
const moveByArrows =
  <P extends RovingPart>(options: Pick<RovingOptions<string, P, never>, 'orientation' | 'loop'>) =>
  (event: KeyboardEvent, { from, items, rtl }: Around<P>): string | undefined => {
    if (event.ctrlKey || event.metaKey) return undefined
    const step = arrowStep(event.key, options.orientation ?? 'vertical', rtl)
    if (step === undefined) return undefined
    return items[stepIndex(items.indexOf(from), step, items.length, options.loop ?? false)]?.key
  }
