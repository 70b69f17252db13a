import { bindParts } from '#kit/core/react/bind-parts.ts'
import { triggerOrFallback, triggerShortcutText } from '../popup/outside-trigger.tsx'
import { popupContent, popupRoot } from '../popup/page-parts.tsx'
import { alertDialog } from './alert-dialog.ts'
import { dialog } from './dialog.ts'

const tags = {
  trigger: 'button',
  backdrop: 'div',
  content: 'div',
  title: 'h2',
  description: 'p',
  close: 'button',
  shortcut: 'span',
} as const

const parts = bindParts(dialog, { ...tags, viewport: 'div' })
const alertParts = bindParts(alertDialog, tags)

export const DialogRoot = popupRoot(dialog)
export const DialogTrigger = triggerOrFallback(dialog, parts.Trigger, 'button')
export const DialogBackdrop = popupContent(dialog, parts.Backdrop)
export const DialogContent = popupContent(dialog, parts.Content, parts.Viewport)
export const DialogTitle = parts.Title
export const DialogDescription = parts.Description
export const DialogClose = parts.Close
export const DialogShortcut = triggerShortcutText(dialog, 'Dialog', parts.Shortcut)

export const AlertDialogRoot = popupRoot(alertDialog)
export const AlertDialogTrigger = triggerOrFallback(alertDialog, alertParts.Trigger, 'button')
export const AlertDialogBackdrop = popupContent(alertDialog, alertParts.Backdrop)
export const AlertDialogContent = popupContent(alertDialog, alertParts.Content)
export const AlertDialogTitle = alertParts.Title
export const AlertDialogDescription = alertParts.Description
export const AlertDialogClose = alertParts.Close
export const AlertDialogShortcut = triggerShortcutText(alertDialog, 'AlertDialog', alertParts.Shortcut)
