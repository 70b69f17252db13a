import { type RefObject, useEffect, useLayoutEffect, useMemo, useRef } from 'react'
import { shortcutHint } from '#kit/behaviours/shortcut-hint.ts'
import { shortcutAriaKeys } from '#kit/behaviours/shortcut-keys.ts'
import { registerShortcut, type ShortcutHandler, type ShortcutOptions } from '#kit/behaviours/shortcut-registry.ts'

type LayerSource = ShortcutOptions['layer'] | RefObject<Element | null>
type Options = Omit<ShortcutOptions, 'layer'> & { readonly layer?: LayerSource }

/** Keeps a keyboard shortcut registered while the calling component is mounted; without keys there is none. */
export function useShortcut(keys: string | undefined, handler: ShortcutHandler, options: Options = {}) {
  const { scope, allowInInput, repeat, passive, description } = options
  const hasWhen = options.when !== undefined
  const hasLayer = options.layer !== undefined
  // No effect events: a page that lists the shortcuts asks for `when` and `layer` while it renders.
  const latest = useRef({ handler, options })
  useLayoutEffect(() => {
    latest.current = { handler, options }
  })
  useEffect(() => {
    if (!keys) return
    return registerShortcut(keys, event => latest.current.handler(event), {
      scope,
      allowInInput,
      repeat,
      passive,
      description,
      when: hasWhen ? () => latest.current.options.when?.() ?? true : undefined,
      layer: hasLayer ? () => elementOf(latest.current.options.layer) : undefined,
    })
  }, [keys, scope, allowInInput, repeat, passive, description, hasWhen, hasLayer])
}

function elementOf(layer: LayerSource): Element | null | undefined {
  if (typeof layer === 'function') return layer()
  return layer && 'current' in layer ? layer.current : layer
}

/** The shortcut for a key cap, and for `aria-keyshortcuts`. */
export const useShortcutHint = (shortcut: string) =>
  useMemo(() => ({ text: shortcutHint(shortcut), ariaKeyshortcuts: shortcutAriaKeys(shortcut) }), [shortcut])
