import { type ComponentContext, kind, type OptionValues } from '#kit/core/declaring/declaration.ts'
import { type ToastItem, visibleItems } from './toast-items.ts'
import { defaultToaster, type Toaster } from './toaster.ts'

export const toastOptions = {
  toaster: kind<Toaster>('value'),
  side: kind<'top' | 'bottom'>('string'),
  align: kind<'start' | 'center' | 'end'>('string'),
  maxVisible: 'number',
  expanded: 'boolean',
  shortcut: 'string',
  pendingAnnouncement: 'string',
  placed: 'boolean',
  label: 'string',
} as const

/** A button of a toast while its action runs, and after that has failed. */
export type ToastButtonState = { readonly toast: string; readonly pending: boolean; readonly error: unknown }

export type ToastState = ReturnType<typeof fromOptions> & {
  /** The newest first. */
  items: readonly ToastItem[]
  /** A mouse or a pen is over the region. */
  hovered: boolean
  focused: boolean
  buttons: { readonly [key: string]: ToastButtonState }
}
export type ToastContext = ComponentContext<typeof toastOptions, ToastState>

export const fromOptions = (options: OptionValues<typeof toastOptions>) => ({
  toaster: options.toaster ?? defaultToaster,
  side: options.side ?? 'bottom',
  align: options.align ?? 'end',
  maxVisible: Math.max(0, options.maxVisible ?? 3),
  shortcut: options.shortcut ?? 'F6',
  label: options.label ?? 'Notifications',
  alwaysExpanded: options.expanded ?? false,
})

export const isExpanded = ({ alwaysExpanded, hovered, focused }: ToastState) => alwaysExpanded || hovered || focused
export const hasVisible = ({ items }: ToastState) => visibleItems(items).length > 0
/** The keys that move the focus into the region; empty when that is switched off. */
export const focusKeys = ({ shortcut }: ToastState) => (shortcut === 'none' ? '' : shortcut)

/** Whether something that the toast's buttons began still runs. */
export const isToastPending = ({ buttons }: ToastState, id: string) =>
  Object.values(buttons).some(({ toast, pending }) => pending && toast === id)
