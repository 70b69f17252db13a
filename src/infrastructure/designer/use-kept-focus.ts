import { type FocusEvent, useLayoutEffect, useRef } from 'react'
import { isNothingFocused } from '#kit/behaviours/focus-request.ts'
import { isFocusVisible } from '#kit/core/input/modality.ts'
import { focusGraphNode } from './resource-location.ts'

/**
 * A press with the keys can take away what had the focus, such as "Save" or an open inspector. The focus then goes to
 * what was inspected, else to the element that gets these properties. `inspected` is a resource or a connection.
 */
export function useKeptFocus(inspected: string | undefined) {
  const place = useRef<HTMLElement>(null)
  const focused = useRef<Element>(null)
  const lastInspected = useRef<string>(undefined)
  useLayoutEffect(() => {
    const left = inspected === lastInspected.current ? undefined : lastInspected.current
    lastInspected.current = inspected
    if (!focused.current || focused.current.isConnected) return
    focused.current = null
    if (isNothingFocused() && isFocusVisible()) focusGraphNode(left, place.current)
  })
  return {
    ref: place,
    tabIndex: -1,
    onFocus({ currentTarget, target }: FocusEvent) {
      // Menus lie elsewhere on the page and give the focus back themselves.
      if (currentTarget.contains(target)) focused.current = target
    },
  }
}
