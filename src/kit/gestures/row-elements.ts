import type { SwipeSide } from './swipe-offset.ts'

/** The elements of swipe rows and of the actions beside them. */
export function createRowElements() {
  const rows = new Map<string, HTMLElement>()
  const actions: { readonly [side in SwipeSide]: Map<string, HTMLElement> } = { start: new Map(), end: new Map() }
  return {
    row: (key: string) => rows.get(key),
    actions: (key: string, side: SwipeSide) => actions[side].get(key),
    width: (key: string, side: SwipeSide) => actions[side].get(key)?.getBoundingClientRect().width ?? 0,
    bindRow: (element: HTMLElement, key: string) => register(rows, key, element),
    bindActions: (element: HTMLElement, key: string, side: SwipeSide) => register(actions[side], key, element),
  }
}

function register(elements: Map<string, HTMLElement>, key: string, element: HTMLElement): () => void {
  elements.set(key, element)
  return () => {
    if (elements.get(key) === element) elements.delete(key)
  }
}
