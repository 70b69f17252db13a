import type { ReactNode } from 'react'
import type { ChangeDetails } from '#kit/core/state/change.ts'
import type { ChangeSource } from '#kit/core/state/change-source.ts'
import { isPlainObject } from '#kit/core/state/equality.ts'

export type ToastType = 'default' | 'success' | 'info' | 'warning' | 'error' | 'loading'
/** What a button does; the toast waits for a promise that it gives. */
export type ToastPress = (event: Event, details: { readonly source: ChangeSource }) => unknown

/** One notice. What else the caller gives is carried along. */
export type ToastRecord = {
  readonly id: string
  readonly type: ToastType
  readonly title?: ReactNode
  readonly description?: ReactNode
  /** Milliseconds until the toast closes itself. */
  readonly duration: number
  readonly priority: 'assertive' | 'polite'
  /** False forbids to dismiss it by a swipe or Escape. */
  readonly dismissible?: boolean
  /** Called before the toast is removed; may cancel that. */
  readonly onDismiss?: (details: ChangeDetails) => void
  readonly action?: {
    readonly label: ReactNode
    readonly onAction?: ToastPress
    /** Makes the button a link. */
    readonly href?: string
    /** False keeps the toast open after the action. */
    readonly dismiss?: boolean
  }
  /** A second button, which closes the toast. */
  readonly cancel?: { readonly label: ReactNode; readonly onCancel?: ToastPress }
  /** For whoever draws the toast. */
  readonly data?: { readonly [hint: string]: unknown }
  /** Rises with every update. */
  readonly version: number
  /** Rises from toast to toast. */
  readonly order: number
}
export type ToastFields = Partial<Omit<ToastRecord, 'version' | 'order'>>
/** Fields, or the title alone. */
export type ToastContent = ToastFields | ReactNode

export function toastFields(content: ToastContent, options?: ToastFields): ToastFields {
  return { ...(isFields(content) ? content : { title: content }), ...options }
}

/** React's elements are plain objects too. */
const isFields = (content: ToastContent): content is ToastFields => isPlainObject(content) && !('$$typeof' in content)

const made = { ids: 0, orders: 0 }

/** The record of a new toast, or the next version of a previous one. */
export function toastRecord(
  fields: ToastFields,
  defaultDuration: number,
  previous: Partial<ToastRecord> = {},
): ToastRecord {
  const type = fields.type ?? previous.type ?? 'default'
  /** Duration and priority go with the type. */
  const kept = previous.type === type ? previous : {}
  return {
    ...previous,
    ...fields,
    type,
    id: fields.id ?? previous.id ?? `toast-${++made.ids}`,
    duration: fields.duration ?? kept.duration ?? (type === 'loading' ? Infinity : defaultDuration),
    priority: fields.priority ?? kept.priority ?? (type === 'error' ? 'assertive' : 'polite'),
    version: (previous.version ?? 0) + 1,
    order: previous.order ?? ++made.orders,
  }
}
