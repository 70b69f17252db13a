import { queueFlush } from '#kit/core/state/flush-queue.ts'
import { visibleItems } from './toast-items.ts'
import type { ToastContext } from './toast-state.ts'

/** Writes sizes and places of the toasts as custom properties, from which the page's styles make a stack. */
export function createToastLayout(context: ToastContext) {
  const heights = new Map<string, number>()

  const write = () => {
    const region = context.element('region')
    if (!region) return
    const visible = visibleItems(context.store.get().items)
    let offset = 0
    for (const { toast, index } of visible) {
      const height = heights.get(toast.id)
      const root = context.element('root', toast.id)
      if (root) {
        writeProperty(root, '--toast-index', index)
        writeProperty(root, '--toast-offset', offset, 'px')
        writeProperty(root, '--toast-height', height, 'px')
      }
      offset += height ?? 0
    }
    const front = visible[0] ? heights.get(visible[0].toast.id) : 0
    // A new toast in front is measured in a moment.
    if (front !== undefined) writeProperty(region, '--toast-front-height', front, 'px')
    writeProperty(region, '--toast-stack-height', offset, 'px')
    writeProperty(region, '--toast-count', visible.length)
  }

  return {
    write,
    measured: (id: string, height: number) => {
      if (heights.get(id) === height) return
      heights.set(id, height)
      // Many that come at once are measured one after the other.
      queueFlush(write)
    },
    forget: (id: string) => heights.delete(id),
  }
}

function writeProperty({ style }: HTMLElement, property: string, value: number | undefined, unit = '') {
  const text = value === undefined ? '' : `${value}${unit}`
  if (style.getPropertyValue(property) !== text) style.setProperty(property, text)
}
