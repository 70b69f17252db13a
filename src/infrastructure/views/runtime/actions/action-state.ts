import { failureMessage, isNetworkFailure } from '#src/backend/failure-message.ts'
import { valueStore } from '#src/lib/value-store.ts'
import type { ViewAction } from '../../format/view-actions.ts'
import type { OperationInput } from '../../format/operation-input.ts'
import type { ReviewValue } from '../form/review-values.ts'
import type { OperationPreview } from '../operation-preview.ts'
import type { Reading } from '../reading.ts'

export type Notice = {
  readonly text: string
  readonly isError: boolean
  /** A reading failed. The failed readings say so themselves. */
  readonly isRead?: boolean
}

/** A change, or a read, that is ready to be sent. */
export type Review = {
  readonly action: ViewAction
  readonly resourceName: string
  readonly title: string
  readonly isWrite: boolean
  /** What the form was filled from. */
  readonly baseline?: Reading
  readonly expectedBinding?: string
  readonly input: OperationInput
  readonly values: readonly ReviewValue[]
  readonly preview?: OperationPreview
}

/** What an open view is doing. */
export type ActionState = {
  readonly busy: boolean
  readonly notice?: Notice
  /** Waits for a person's word. */
  readonly review?: Review
  /** A download, or a private action, which can be cancelled. */
  readonly running?: AbortController
}

export type ActionStore = ReturnType<typeof actionStore>

export function actionStore() {
  const { get, set, subscribe } = valueStore<ActionState>({ busy: false })
  return { get, subscribe, change: (changes: Partial<ActionState>) => set({ ...get(), ...changes }) }
}

/** Says of a call without an answer that nobody knows what it did. */
export const actionFailureNotice = (error: unknown): Notice => ({
  text: isNetworkFailure(error)
    ? 'The result is uncertain. Refresh and check the resource before trying again.'
    : failureMessage(error, 'No confirmed result. Refresh and check the resource before trying again.'),
  isError: true,
})
