import type { ToastRecord } from './toast-record.ts'

/** A toast in the region. One that leaves keeps the record and the place that it had. */
export type ToastItem = {
  readonly toast: ToastRecord
  /** Its place among the visible toasts: the newest has 0. */
  readonly index: number
  /** Closed or pushed out by newer ones, but still shown while its exit transition runs. */
  readonly leaving: boolean
}

/** What the region shows of the toaster's list, with what it showed before and must let leave. */
export function nextItems(
  items: readonly ToastItem[],
  toasts: readonly ToastRecord[],
  maxVisible: number,
): readonly ToastItem[] {
  const known = new Map(items.map(item => [item.toast.id, item]))
  const visible = toasts.slice(0, maxVisible).map((toast, index): ToastItem => {
    const item = known.get(toast.id)
    known.delete(toast.id)
    return item?.toast === toast && item.index === index && !item.leaving ? item : { toast, index, leaving: false }
  })
  const leaving = [...known.values()].map(item => (item.leaving ? item : { ...item, leaving: true }))
  return [...visible, ...leaving].sort((a, b) => b.toast.order - a.toast.order)
}

export const visibleItems = (items: readonly ToastItem[]): readonly ToastItem[] => items.filter(item => !item.leaving)

export const findItem = (items: readonly ToastItem[], id: string): ToastItem | undefined =>
  items.find(item => item.toast.id === id)
