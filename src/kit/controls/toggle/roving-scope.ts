import { createContext } from 'react'
import { createRovingFocus, type RovingFocus } from '#kit/behaviours/roving-focus.ts'
import type { RovingPart } from '#kit/behaviours/roving-options.ts'
import { queueFlush } from '#kit/core/state/flush-queue.ts'
import { subscribeEntry } from '#kit/core/state/selections.ts'
import { type Store, subscribeSkipping } from '#kit/core/state/store.ts'

/** An item that shares the tab stop of a group or a toolbar. */
export type ScopeItem = RovingPart & {
  readonly props: {
    readonly disabled: () => boolean
    /** Items can have the focus unless this says otherwise. */
    readonly focusable?: () => boolean
    /** The tab stop goes there as long as nothing had the focus. */
    readonly preferred?: () => boolean
  }
}

/** One tab stop for many items, with arrow keys between them. Toggles join it wherever they stand in it. */
export type RovingScope = {
  readonly orientation: 'horizontal' | 'vertical'
  readonly disabled: boolean
  /** The key of the tab stop, once that is decided. */
  readonly stop: string | null
  /** Whether the item shows itself as the tab stop until that is decided. */
  readonly claim: (item: ScopeItem) => boolean
  /** The result leaves the scope. */
  readonly bind: (element: HTMLElement, item: ScopeItem) => () => void
  /** Looks anew for the tab stop, once in this turn. */
  readonly queueCheck: () => void
  readonly keydown: (event: KeyboardEvent, element: HTMLElement) => void
  /** Told of all changes of the scope, but of the tab stop only when it comes to the item or leaves it. */
  readonly follow: (key: string, listener: () => void) => () => void
}

/** The scope of the toolbar around a component. */
export const ToolbarScope = createContext<RovingScope | undefined>(undefined)

export type ScopeState = { orientation: 'horizontal' | 'vertical'; stop: string | null }
type Context<S> = { readonly store: Store<S & ScopeState>; onDestroy(callback: () => void): void }
type Options<S> = {
  readonly loop: () => boolean
  readonly isDisabled: (state: S) => boolean
  readonly claims?: (state: S, item: ScopeItem) => boolean
  /** Takes the place of the usual keys. */
  readonly keydown?: (event: KeyboardEvent, element: HTMLElement) => void
  /** Told when an item joins; the result when it leaves. */
  readonly onJoin?: (element: HTMLElement) => () => void
}

const STOP: ReadonlySet<string> = new Set(['stop'])

export function createRovingScope<S extends ScopeState>(context: Context<S>, options: Options<S>) {
  const { store } = context
  const roving: RovingFocus<ScopeItem, S> = createRovingFocus<'stop', ScopeItem, S>(context, {
    key: 'stop',
    get orientation() {
      return store.get().orientation
    },
    get loop() {
      return options.loop()
    },
    claims: options.claims,
    disabled: ({ props }) => props.disabled(),
    focusable: ({ props }) => props.focusable?.() ?? true,
    preferred: ({ props }) => props.preferred?.() ?? false,
  })
  const check = () => roving.check()
  const moveByKey = (event: KeyboardEvent, element: HTMLElement) => {
    if (!event.shiftKey) roving.keydown(event, element)
  }
  const scope: RovingScope = {
    get orientation() {
      return store.get().orientation
    },
    get disabled() {
      return options.isDisabled(store.get())
    },
    get stop() {
      return store.get().stop
    },
    claim: item => roving.tabIndex(store.get(), item) === '0',
    bind: (element, item) => {
      const onLeave = options.onJoin?.(element)
      const unbind = roving.bind(element, item)
      return () => {
        unbind()
        onLeave?.()
      }
    },
    queueCheck: () => queueFlush(check),
    keydown: options.keydown ?? moveByKey,
    follow: (key, listener) => {
      const ends = [
        subscribeSkipping(store, STOP, listener),
        subscribeEntry(store, 'stop', key, listener),
        subscribeEntry(store, 'stop', null, listener),
      ]
      return () => ends.forEach(end => end())
    },
  }
  return { roving, scope }
}
