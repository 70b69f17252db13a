import { pageSingleton } from '#kit/core/input/page-singleton.ts'
import { isComposing } from '#kit/core/parts/part-handlers.ts'
import { escapeLayerOf } from './layer-escape.ts'
import { activeLayers, topmostLayerOf } from './layer-stack.ts'
import { hasModifier, matchShortcut } from './match-shortcut.ts'
import { isInsidePersistent } from './persistent-elements.ts'
import { isInsidePopupElement } from './popup-elements.ts'
import { shortcutHint } from './shortcut-hint.ts'
import { shortcutAriaKeys } from './shortcut-keys.ts'

export type ShortcutOptions = {
  /** Fires only while the scope of this name is switched on. */
  readonly scope?: string
  readonly when?: () => boolean
  /** Fires only while this element can be reached. */
  readonly layer?: Element | (() => Element | null | undefined)
  /** In text fields: "modifier", as left out, only with Meta, Control or Alt. */
  readonly allowInInput?: boolean | 'modifier'
  /** Fires again while the keys are held. */
  readonly repeat?: boolean
  /** Leaves the keys to the browser and to others as well. */
  readonly passive?: boolean
  readonly description?: string
}
export type ShortcutKeys = string | undefined | (() => string | undefined)
export type ShortcutHandler = (event: KeyboardEvent) => void

/** A shortcut that works now, as lists of shortcuts show it. */
export type ShortcutEntry = {
  readonly keys: string
  readonly hint: string
  readonly ariaKeyshortcuts: string
  readonly description: string | undefined
  readonly scope: string | undefined
}
export type ShortcutRegistry = {
  readonly register: (keys: ShortcutKeys, handler: ShortcutHandler, options?: ShortcutOptions) => () => void
  readonly list: () => readonly ShortcutEntry[]
  readonly setScope: (name: string, on: boolean) => void
  readonly isScopeActive: (name: string) => boolean
  readonly destroy: () => void
}
type Registration = {
  readonly keys: ShortcutKeys
  readonly handler: ShortcutHandler
  readonly options: ShortcutOptions
}

export function createShortcutRegistry(): ShortcutRegistry {
  const registrations = new Set<Registration>()
  const scopes = new Set<string>()

  /** Where the registration stands among the page's layers; nothing while it can't fire. */
  const orderOf = ({ scope, when, layer }: ShortcutOptions, blockingOrder: number): number | undefined => {
    if ((scope !== undefined && !scopes.has(scope)) || when?.() === false) return undefined
    const order = layer ? orderOfElement(typeof layer === 'function' ? layer() : layer) : 0
    return order !== undefined && order >= blockingOrder ? order : undefined
  }

  const onKeyDown = (event: KeyboardEvent) => {
    if (event.defaultPrevented || isComposing(event) || opensField(event)) return
    let winner: { readonly registration: Registration; readonly order: number } | undefined
    let surroundings: { readonly isTyping: boolean; readonly blockingOrder: number } | undefined
    for (const registration of registrations) {
      const keys = keysOf(registration)
      const matched = keys && matchShortcut(event, keys)
      if (!matched) continue
      surroundings ??= { isTyping: isTextEntry(event.composedPath()[0]), blockingOrder: orderOfBlocking() }
      const { allowInInput = 'modifier' } = registration.options
      const isAllowed = allowInInput === 'modifier' ? hasModifier(matched) : allowInInput
      if (surroundings.isTyping && !isAllowed) continue
      const order = orderOf(registration.options, surroundings.blockingOrder)
      if (order !== undefined && order >= (winner?.order ?? 0)) winner = { registration, order }
    }
    if (!winner) return
    const escapeLayer = event.key === 'Escape' ? escapeLayerOf(document) : undefined
    if (escapeLayer && escapeLayer.order > winner.order) return
    // Also of the keys that are held: else the browser would act on them in the end.
    const { handler, options } = winner.registration
    if (!options.passive) event.preventDefault()
    if (!event.repeat || options.repeat) handler(event)
  }

  const drop = (registration: Registration) => {
    if (registrations.delete(registration) && registrations.size === 0)
      document.removeEventListener('keydown', onKeyDown)
  }

  return {
    register: (keys, handler, options = {}) => {
      const registration = { keys, handler, options }
      if (typeof document === 'undefined') return () => {}
      if (registrations.size === 0) document.addEventListener('keydown', onKeyDown)
      registrations.add(registration)
      return () => drop(registration)
    },
    list: () => {
      const blockingOrder = orderOfBlocking()
      return [...registrations].flatMap(registration => {
        const { options } = registration
        const keys = keysOf(registration)
        if (!keys || orderOf(options, blockingOrder) === undefined) return []
        const { description, scope } = options
        return [{ keys, hint: shortcutHint(keys), ariaKeyshortcuts: shortcutAriaKeys(keys), description, scope }]
      })
    },
    setScope: (name, on) => {
      if (on) scopes.add(name)
      else scopes.delete(name)
    },
    isScopeActive: name => scopes.has(name),
    destroy: () => {
      registrations.forEach(drop)
      scopes.clear()
    },
  }
}

export const shortcutRegistry = pageSingleton('ui-sdk.shortcuts@1', createShortcutRegistry)

export const registerShortcut = (
  keys: ShortcutKeys,
  handler: ShortcutHandler,
  options?: ShortcutOptions,
): (() => void) => shortcutRegistry.register(keys, handler, options)

const keysOf = ({ keys }: Registration) => (typeof keys === 'function' ? keys() : keys)

const orderOfBlocking = () => activeLayers().findLast(({ blocking }) => blocking)?.order ?? 0

function orderOfElement(element: Element | null | undefined): number | undefined {
  if (!element?.isConnected) return undefined
  if (isInsidePersistent(element)) return Infinity
  // Inside a popup that is closed nothing can be reached, even where that lies in an open one.
  const open = activeLayers().map(({ el }) => el)
  return isInsidePopupElement(element, open) ? undefined : (topmostLayerOf(element)?.order ?? 0)
}

const PRESSED_INPUTS = new Set(['button', 'checkbox', 'radio', 'submit', 'reset', 'range', 'color', 'file', 'image'])

/** Alt with an arrow opens the calendar of a date field, or the list of a native select. */
const opensField = ({ key, altKey, target }: KeyboardEvent) =>
  altKey &&
  (key === 'ArrowDown' || key === 'ArrowUp') &&
  target instanceof Element &&
  target.matches('select, input:is([type^="date"], [type="time"], [type="month"], [type="week"])')

function isTextEntry(target: EventTarget | undefined): boolean {
  if (target instanceof HTMLInputElement) return !PRESSED_INPUTS.has(target.type)
  return target instanceof HTMLElement && (target.isContentEditable || target.matches('textarea, select'))
}
