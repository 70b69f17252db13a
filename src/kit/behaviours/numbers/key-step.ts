import { isComposing } from '#kit/core/parts/part-handlers.ts'
import type { StepSize } from './step-grid.ts'

export type KeyStep = { readonly bound: 'min' | 'max' } | { readonly direction: 1 | -1; readonly size: StepSize }
type Axis = 'horizontal' | 'vertical'

/** How far an event moves by the modifier keys that are held. */
export const stepSize = ({ shiftKey, altKey }: KeyboardEvent | MouseEvent): StepSize =>
  shiftKey ? 'large' : altKey ? 'small' : 'step'

/** What a key asks of a control that holds a number. */
export function keyStep(
  event: KeyboardEvent,
  {
    orientation = 'horizontal',
    dir = 'ltr',
    arrows = 'all',
  }: { readonly orientation?: Axis; readonly dir?: string; readonly arrows?: Axis | 'all' } = {},
): KeyStep | undefined {
  if (isComposing(event)) return undefined
  const size = stepSize(event)
  const ahead = dir === 'rtl' && orientation === 'horizontal' ? -1 : 1
  switch (event.key) {
    case 'Home':
      return { bound: 'min' }
    case 'End':
      return { bound: 'max' }
    case 'PageUp':
      return { direction: 1, size: 'large' }
    case 'PageDown':
      return { direction: -1, size: 'large' }
    case 'ArrowUp':
      return arrows === 'horizontal' ? undefined : { direction: 1, size }
    case 'ArrowDown':
      return arrows === 'horizontal' ? undefined : { direction: -1, size }
    case 'ArrowRight':
      return arrows === 'vertical' ? undefined : { direction: ahead, size }
    case 'ArrowLeft':
      return arrows === 'vertical' ? undefined : { direction: ahead === 1 ? -1 : 1, size }
    default:
      return undefined
  }
}
