import type { ComponentContext } from '#kit/core/declaring/declaration.ts'
import { queueFlush } from '#kit/core/state/flush-queue.ts'
import { isApple } from '#kit/core/input/page.ts'
import type { Store } from '#kit/core/state/store.ts'
import { registerShortcut, type ShortcutHandler, type ShortcutOptions } from './shortcut-registry.ts'

/** Keeps a shortcut registered that may change, such as one that the page gives a part. */
export function bindShortcut(
  getKeys: () => string | undefined,
  handler: ShortcutHandler,
  options: ShortcutOptions,
  subscribe: (listener: () => void) => () => void,
  store?: Store<{ apple: boolean }>,
): () => void {
  let keys: string | undefined
  let unregister: (() => void) | undefined
  const update = () => {
    const next = getKeys()
    if (next === keys) return
    unregister?.()
    keys = next
    unregister = next ? registerShortcut(next, handler, options) : undefined
  }
  update()
  const stop = subscribe(update)
  if (store) queueFlush(() => store.set({ apple: isApple() }))
  return () => {
    stop()
    unregister?.()
  }
}

/** The `shortcut` of the part of the slot that the element lies in, or, with `beside`, that lies next to it. */
export function shortcutOfPart(
  component: Pick<ComponentContext, 'parts'>,
  slot: string,
  element: Element,
  { beside = false } = {},
): string | undefined {
  const isNear = (el: Element) => el.contains(element) || (beside && element.parentElement?.contains(el))
  const part = component.parts().find(({ slot: own, el }) => own === slot && el?.isConnected && isNear(el))
  const shortcut = part?.props.shortcut
  return typeof shortcut === 'string' ? shortcut : undefined
}
