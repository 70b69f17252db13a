import { inNextTask } from '#kit/core/state/later.ts'
import { watchEscape } from './layer-escape.ts'
import { layerStack } from './layer-stack.ts'
import type { Layer } from './layer.ts'
import { watchOutsidePresses } from './outside-press.ts'
import { holdShared } from './shared-hold.ts'

/** Puts an open popup on top of the page's layers; the result takes it off. */
export function pushLayer(layer: Layer): () => void {
  layerStack.pushed++
  layer.order = layerStack.pushed
  layerStack.stack = [...layerStack.stack, layer]
  const release = holdShared(layerStack.listening, layer.el.ownerDocument, watchDocument)
  return () => {
    layerStack.stack = layerStack.stack.filter(other => other !== layer)
    // Layers often follow each other.
    inNextTask(release)
  }
}

function watchDocument(document: Document): () => void {
  const { defaultView: window } = document
  if (!window) return () => {}
  const stops = [watchOutsidePresses(window), watchEscape(document), watchBlur(window)]
  return () => stops.forEach(stop => stop())
}

function watchBlur(window: Window): () => void {
  const tellLayers = (event: FocusEvent) =>
    layerStack.stack.toReversed().forEach(layer => layer.active && layer.onBlur?.(event))
  window.addEventListener('blur', tellLayers)
  return () => window.removeEventListener('blur', tellLayers)
}
