import { changeDetails } from '#kit/core/state/change.ts'
import { type ChangeReason, eventSource } from '#kit/core/state/change-source.ts'
import { createListeners } from '#src/lib/listeners.ts'
import type { ToastRecord } from './toast-record.ts'

export type ToastList = ReturnType<typeof createToastList>

/** The toasts of one toaster, as it and the regions that show them change them. */
export function createToastList(onFirstUnplaced: () => void) {
  const listeners = createListeners()
  let toasts: readonly ToastRecord[] = []
  let placedRegions = 0
  let hasBeenUnplaced = false
  const closing = new Set<string>()

  const replace = (next: readonly ToastRecord[]) => {
    toasts = next
    listeners.tell()
  }
  const countRegion = (change: 1 | -1) => {
    placedRegions += change
    listeners.tell()
  }
  const find = (id: string | undefined) => toasts.find(toast => toast.id === id)

  return {
    /** The newest first; a new list after every change. */
    toasts: () => toasts,
    subscribe: listeners.add,
    find,
    add: (toast: ToastRecord) => {
      toasts = [toast, ...toasts]
      if (!hasBeenUnplaced && placedRegions === 0) {
        hasBeenUnplaced = true
        onFirstUnplaced()
      }
      listeners.tell()
    },
    /** Replaces the toast with the same id. */
    update: (next: ToastRecord) => replace(toasts.map(toast => (toast.id === next.id ? next : toast))),
    /** False when there is no such toast, or its `onDismiss` refused. */
    close: (id: string, reason: ChangeReason, event?: Event): boolean => {
      const toast = find(id)
      // Its `onDismiss` may close all toasts.
      if (!toast || closing.has(id)) return false
      const details = changeDetails({ reason, event }, eventSource(reason, event))
      closing.add(id)
      try {
        toast.onDismiss?.(details)
      } catch (error) {
        // Else nobody could ever get rid of the toast.
        reportError(error)
      }
      closing.delete(id)
      if (details.canceled) return false
      replace(toasts.filter(other => other.id !== id))
      return true
    },
    /** Counts a region until the result is called, if the page placed it. */
    attachRegion: (isPlaced: boolean): (() => void) => {
      if (!isPlaced) return () => {}
      let isAttached = true
      countRegion(1)
      return () => {
        if (isAttached) countRegion(-1)
        isAttached = false
      }
    },
    hasPlacedRegion: () => placedRegions > 0,
  }
}
