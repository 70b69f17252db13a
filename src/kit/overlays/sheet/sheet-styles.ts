import { setStyleProperty } from '#kit/core/parts/style-property.ts'

/** Sets inline styles; the result puts the old ones back, except those that somebody changed since. */
export function setStyles(element: HTMLElement, styles: Readonly<Record<string, string>>): () => void {
  const restores = Object.entries(styles).map(([property, value]) => setStyleProperty(element, property, value))
  return () => restores.toReversed().forEach(restore => restore())
}
