import { MwIcon } from '#design/icons/icon.tsx'
import type { Output } from '#modules/output/data.ts'
import {
  FileItem,
  FileItemBody,
  FileItemDescription,
  FileItemMedia,
  FileItemName,
  FileItemOpen,
} from '#src/conversation/files/file-item.tsx'
import { libraryItemLook } from './library-item-look.ts'

type OutputRowProps = {
  readonly output: Output
  readonly now: Date
  readonly busy: boolean
  readonly onOpen: (output: Output) => void
}

/** Something that was made in a project, among what is said there. */
export function OutputRow({ output, now, busy, onOpen }: OutputRowProps) {
  const { icon, title, detail } = libraryItemLook(output, now)
  return (
    <FileItem size="small" state={busy ? 'processing' : 'done'}>
      <FileItemMedia>
        <MwIcon name={icon} size="small" />
      </FileItemMedia>
      <FileItemBody>
        <FileItemName>
          <FileItemOpen aria-label={`Open ${title}`} onClick={() => onOpen(output)}>
            {title}
          </FileItemOpen>
        </FileItemName>
        <FileItemDescription>{detail}</FileItemDescription>
      </FileItemBody>
    </FileItem>
  )
}
