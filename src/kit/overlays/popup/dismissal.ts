import { type ChangeReason, isDismissReason } from '#kit/core/state/change-source.ts'
import type { DismissAttempt } from './popup-state.ts'

/** Why a close isn't allowed: "attempt" is told to the page, "silent" is not. */
export type Refusal = 'attempt' | 'silent'
export type DismissalRules = {
  /** What the component refuses by itself. */
  readonly refusal?: (reason: ChangeReason) => Refusal | undefined
  /** Told of a refused attempt. */
  readonly refused?: (reason: ChangeReason) => void
}
type DismissalOptions = {
  readonly dismissible?: boolean
  readonly onDismissAttempt?: (attempt: DismissAttempt) => void
}

/** Says which closes a popup allows, and tells the page of those that it doesn't. */
export function createDismissal(getOptions: () => DismissalOptions, { refusal, refused }: DismissalRules) {
  const isDismissible = () => getOptions().dismissible !== false
  return {
    allows: (reason: ChangeReason, event?: Event): boolean => {
      const isFixed = isDismissReason(reason) && !isDismissible()
      const refusedAs = refusal?.(reason) ?? (isFixed ? 'attempt' : undefined)
      // Focus and windows come and go without anybody meaning the popup.
      if (refusedAs === 'attempt' && reason !== 'focus-out' && reason !== 'window-blur') {
        getOptions().onDismissAttempt?.({ reason, event })
        refused?.(reason)
      }
      return !refusedAs
    },
    /** What a sheet asks when it is swiped. */
    sheet: {
      dismissible: isDismissible,
      onDismissAttempt: (event?: Event) => getOptions().onDismissAttempt?.({ reason: 'swipe', event }),
    },
  }
}
export type Dismissal = ReturnType<typeof createDismissal>
