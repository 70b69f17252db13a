import { MwIcon } from '#design/icons/icon.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import {
  FileItem,
  FileItemAction,
  FileItemActions,
  FileItemBody,
  FileItemDescription,
  FileItemGroup,
  FileItemMedia,
  FileItemName,
  FileItemOpen,
} from './file-item.tsx'
import type { FileItemLook } from './file-item-context.ts'
import { fileIcon } from './file-looks.ts'
import { Picture } from './picture.tsx'

const item = (name: string, detail: string, look: Partial<FileItemLook> = {}) => (
  <FileItem key={`${name} ${detail}`} {...look}>
    <FileItemMedia>
      <MwIcon name={fileIcon(name)} />
    </FileItemMedia>
    <FileItemBody>
      <FileItemName>
        <FileItemOpen aria-label={`Preview ${name}`}>{name}</FileItemOpen>
      </FileItemName>
      <FileItemDescription>{detail}</FileItemDescription>
    </FileItemBody>
    <FileItemActions>
      <FileItemAction aria-label={`Remove ${name}`}>
        <MwIcon name="close" />
      </FileItemAction>
    </FileItemActions>
  </FileItem>
)

const PHOTO = `data:image/svg+xml,${encodeURIComponent(
  '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 4 3"><rect width="4" height="3" fill="#7aa"/><circle cx="3" cy="1" r=".5" fill="#fe9"/></svg>',
)}`

export const examples = {
  rows: (
    <MwStack gap={2} style={{ maxWidth: 360 }}>
      {item('Budget for the next year, second draft.xlsx', '34 KB')}
      {item('main.ts', '2 KB', { size: 'small' })}
      {item('holiday.mp4', '12.4 MB', { size: 'extra-small' })}
    </MwStack>
  ),
  states: (
    <MwStack gap={2} style={{ maxWidth: 360 }}>
      {item('notes.txt', 'Waiting', { state: 'idle' })}
      {item('notes.txt', 'Uploading', { state: 'uploading' })}
      {item('notes.txt', 'Files can be up to 25 MB', { state: 'error' })}
    </MwStack>
  ),
  tiles: (
    <FileItemGroup style={{ maxWidth: 260 }}>
      {['song.mp3', 'archive.zip', 'letter.docx'].map(name => item(name, '3 KB', { orientation: 'vertical' }))}
    </FileItemGroup>
  ),
  'a picture': (
    <MwRow>
      <Picture src={PHOTO} still={PHOTO} width={160} height={120} label="A beach" style={{ width: 160 }}>
        <FileItemAction aria-label="Remove GIF">
          <MwIcon name="close" />
        </FileItemAction>
      </Picture>
    </MwRow>
  ),
}
