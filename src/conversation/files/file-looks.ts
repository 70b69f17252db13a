import type { IconName } from '#design/icons/icon.tsx'
import { fileKindOf } from '#src/lib/file-kinds.ts'

export function fileIcon(name: string, contentType?: string): IconName {
  const kind = fileKindOf(name, contentType)
  if (kind === 'code') return 'fileCode'
  if (kind === 'audio') return 'speaker'
  if (kind === 'video') return 'camera'
  return kind === 'unsupported' ? 'file' : 'fileText'
}
