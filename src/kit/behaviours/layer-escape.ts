import { isComposing } from '#kit/core/parts/part-handlers.ts'
import { activeLayers, layerStack } from './layer-stack.ts'
import type { Layer } from './layer.ts'

/** The layer that Escape goes to now: the topmost of the document, if it takes it. Those below never get it. */
export function escapeLayerOf(document: Document): Layer | undefined {
  const topmost = activeLayers().findLast(({ el }) => el.ownerDocument === document)
  return topmost?.onEscape && topmost.takesEscape?.() !== false ? topmost : undefined
}

/** Gives the layer the key event if it is an Escape for it; popups call this from their own key handling. */
export const escapeToLayer = (layer: Layer, event: KeyboardEvent) => giveEscape(layer.el.ownerDocument, event, layer)

export function watchEscape(document: Document): () => void {
  const onKeyDown = (event: KeyboardEvent) => giveEscape(document, event)
  document.addEventListener('keydown', onKeyDown)
  return () => document.removeEventListener('keydown', onKeyDown)
}

function giveEscape(document: Document, event: KeyboardEvent, only?: Layer) {
  if (event.key !== 'Escape' || event.defaultPrevented || isComposing(event)) return
  const layer = escapeLayerOf(document)
  if (!layer || (only && only !== layer)) return
  layerStack.escapeAt = performance.now()
  layer.onEscape?.(event)
}

/** When a layer last got an Escape, on the page's clock. */
export const lastEscapeAt = (): number => layerStack.escapeAt
