import type { ClipboardEvent } from 'react'
import { pastedFiles } from '../composer/pasted-files.ts'

const PICTURES = ['image/png', 'image/jpeg', 'image/gif', 'image/webp']
const PICKED_EXTENSIONS = 'md json csv yaml yml ts tsx js jsx py go rs sql log'.split(' ')

/** What the system's file picker offers. */
export const SESSION_FILE_ACCEPT = [
  ...PICTURES,
  'application/pdf',
  'text/*',
  ...PICKED_EXTENSIONS.map(extension => `.${extension}`),
].join()

const TYPES = new Set([
  ...PICTURES,
  ...['pdf', 'json', 'xml', 'javascript', 'typescript'].map(kind => `application/${kind}`),
])
const EXTENSIONS = new Set(
  'txt md markdown json yaml yml toml xml csv tsv html css js jsx ts tsx mjs cjs py rb go rs sh bash zsh sql graphql env ini log pdf'.split(
    ' ',
  ),
)

/** Whether a worker can read the file: pictures, PDFs, and text of any kind. */
export function isSessionFileAccepted({ type, name }: Pick<File, 'type' | 'name'>): boolean {
  const mime = type.toLowerCase().replace(/;.*/s, '').trim()
  if (TYPES.has(mime) || /^text\/|\+(?:json|xml)$/.test(mime)) return true
  const extension = /\.([^.]+)$/.exec(name)?.[1]
  return extension !== undefined && EXTENSIONS.has(extension.toLowerCase())
}

/** Pasted files are attached. Other pastes are the text field's. */
export function takePastedFiles(event: ClipboardEvent, canAttach: boolean, add: (files: readonly File[]) => void) {
  const files = pastedFiles(event.clipboardData)
  if (!canAttach || files.length === 0) return
  event.preventDefault()
  event.stopPropagation()
  add(files)
}
