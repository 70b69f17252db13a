import type { IconName } from '#design/icons/icon.tsx'
import { fileKindOf } from '#src/lib/file-kinds.ts'

const KB = 1024
const MB = 1024 * KB

/** Such as 2 KB or 1.5 MB: short enough for a line of files. */
export function messageFileSize(bytes: number): string {
  if (bytes < KB) return `${bytes} B`
  return bytes < MB ? `${Math.round(bytes / KB)} KB` : `${(bytes / MB).toFixed(1)} MB`
}

export function fileIcon(name: string, contentType?: string): IconName {
  const kind = fileKindOf(name, contentType)
  if (kind === 'code') return 'fileCode'
  if (kind === 'audio') return 'speaker'
  if (kind === 'video') return 'camera'
  return kind === 'unsupported' ? 'file' : 'fileText'
}
