import type { ClipboardEvent } from 'react'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { pastedFiles } from './pasted-files.ts'

/** For texts that have no place for files. The subject is such as "a document". */
export function refuseFiles(data: DataTransfer | null, subject: string): boolean {
  if (!data || pastedFiles(data).length === 0) return false
  defaultToaster.error(`Only text can be added to ${subject}`)
  return true
}

/** For a field that takes text only. */
export const textOnly = (subject: string) => ({
  onPaste: ({ clipboardData }: ClipboardEvent) => void refuseFiles(clipboardData, subject),
})
