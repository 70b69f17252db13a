import { isRtl } from '#kit/core/input/page.ts'
import type { ListStep } from './list-steps.ts'

export type Orientation = 'vertical' | 'horizontal' | 'both'

/** The step that a key means in a group that runs this way. */
export function arrowStep(key: string, orientation: Orientation, rtl: boolean): ListStep | undefined {
  if (key === 'Home') return 'first'
  if (key === 'End') return 'last'
  const isAcross = key === 'ArrowLeft' || key === 'ArrowRight'
  return orientation === (isAcross ? 'vertical' : 'horizontal') ? undefined : anyArrowStep(key, rtl)
}

export function anyArrowStep(key: string, rtl: boolean): 1 | -1 | undefined {
  if (key === 'ArrowDown' || key === (rtl ? 'ArrowLeft' : 'ArrowRight')) return 1
  if (key === 'ArrowUp' || key === (rtl ? 'ArrowRight' : 'ArrowLeft')) return -1
  return undefined
}

export const orientationOf = <Fallback>(value: unknown, fallback: Fallback): 'horizontal' | 'vertical' | Fallback =>
  value === 'horizontal' || value === 'vertical' ? value : fallback

/** Whether a text field in a group needs the key for its caret. */
export function caretConsumesKey(key: string, field: HTMLInputElement | HTMLTextAreaElement): boolean {
  if (key === 'Home' || key === 'End') return true
  if (key === 'ArrowUp' || key === 'ArrowDown') return field.localName === 'textarea' || field.type === 'number'
  const { selectionStart: start, selectionEnd: end } = field
  if ((key !== 'ArrowLeft' && key !== 'ArrowRight') || start === null || end === null) return false
  if (start !== end) return true
  return (key === 'ArrowLeft') === isRtl(field) ? end < field.value.length : start > 0
}
