import { MwIcon } from '#design/icons/icon.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import {
  FileItem,
  FileItemAction,
  FileItemActions,
  FileItemBody,
  FileItemDescription,
  FileItemMedia,
  FileItemName,
} from '#src/conversation/files/file-item.tsx'
import { messageFileSize } from '#src/lib/file-size.ts'
import { workspaceRelativePath } from '../workspace-path.ts'
import { ProfileListSection } from './profile-list-section.tsx'

type BotFile = { readonly path: string; readonly size: number }

export type BotFilesProps = {
  /** Nothing while they are read. */
  readonly files: readonly BotFile[] | undefined
  readonly onOpen: () => Promise<void>
  readonly onDownload: ((path: string) => Promise<void>) | undefined
}

/** What a bot keeps in its workspace. */
export const BotFiles = ({ files, onOpen, onDownload }: BotFilesProps) => (
  <ProfileListSection label="Files" items={files} empty="No files yet." onOpen={onOpen}>
    {known => (
      <MwStack gap={1}>
        {known.map(({ path, size }) => (
          <FileItem key={path} size="extra-small">
            <FileItemMedia>
              <MwIcon name="file" size="small" />
            </FileItemMedia>
            <FileItemBody>
              <FileItemName>{workspaceRelativePath(path)}</FileItemName>
              <FileItemDescription>{messageFileSize(size)}</FileItemDescription>
            </FileItemBody>
            {onDownload && (
              <FileItemActions>
                <FileItemAction
                  type="button"
                  aria-label={`Download ${workspaceRelativePath(path)}`}
                  onClick={() => onDownload(path)}
                >
                  <MwIcon name="download" size="small" />
                </FileItemAction>
              </FileItemActions>
            )}
          </FileItem>
        ))}
      </MwStack>
    )}
  </ProfileListSection>
)
