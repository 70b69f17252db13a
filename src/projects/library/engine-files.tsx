import { type SubmitEvent, useRef, useState } from 'react'
import { Button, OutlineButton, QuietButton } from '#design/button/button.tsx'
import { Field, MwFieldError } from '#design/fields/field.tsx'
import { Input } from '#design/fields/input.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { SmallBadge } from '#design/indicators/badge.tsx'
import { MwItemGroup } from '#design/items/item-list.tsx'
import { Item, MwItemActions, MwItemContent, MwItemDescription, MwItemTitle } from '#design/items/item.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { LoadFailedInline } from '#design/states/load-failed.tsx'
import { LoadingLine } from '#design/states/loading-line.tsx'
import { MwHeading } from '#design/type/heading.tsx'
import { MutedText, Note } from '#design/type/text.tsx'
import type { File as StoredFile } from '#modules/file/data.ts'
import { fileRecords } from '#modules/file/records.ts'
import { useNativeView } from '#src/backend/modules/native-view.ts'
import { useFollowedItem } from '#src/agent/following/opened-items.ts'
import { FileDropArea } from '#src/conversation/composer/file-drop-area.tsx'
import { FilePreviewDialog } from '#src/conversation/files/file-preview-dialog.tsx'
import { type FileInputHandle, HiddenFileInput } from '#src/forms/file-button.tsx'
import { isPreviewable } from '#src/lib/file-kinds.ts'
import { fileSizeText } from '#src/lib/file-size.ts'
import { type FileRow, useProjectFiles } from './use-project-files.ts'

type EngineFilesProps = { readonly placeId: string; readonly canEdit: boolean }
type FileActions = ReturnType<typeof useProjectFiles>

/** The files that a project's coordinator and threads can read. */
export function EngineFiles({ placeId, canEdit }: EngineFilesProps) {
  const files = useProjectFiles(placeId)
  const { hits, isUploading, preview, error, uploadAll } = files
  const picker = useRef<FileInputHandle>(null)
  const list = useNativeView(fileRecords, 'list', { placeId })
  const rows: readonly FileRow[] | undefined = hits ?? list.data?.map(file => ({ file }))
  useFollowedItem(`preview:${placeId}`, preview?.id, id => {
    const row = rows?.find(({ file }) => file.id === id)
    if (row) void files.openPreview(row.file)
    else files.closePreview()
  })
  return (
    <FileDropArea
      title="Drop to add to this project"
      description="The coordinator and threads can read them"
      onFiles={canEdit ? dropped => void uploadAll(Array.from(dropped)) : undefined}
    >
      <MwStack as="section" gap={4} aria-label="Project library">
        <MwRow justify="between" align="start" gap={3} wrap={false}>
          <MwStack gap={1} grow>
            <MwHeading level="h3">Project files</MwHeading>
            <MutedText>Uploaded files are readable and searchable by the coordinator and threads.</MutedText>
          </MwStack>
          {canEdit && (
            <>
              <OutlineButton disabled={isUploading} onClick={() => picker.current?.open()}>
                <MwIcon name="upload" size="small" />
                {isUploading ? 'Uploading…' : 'Upload files'}
              </OutlineButton>
              <HiddenFileInput
                handle={picker}
                multiple
                label="Upload project files"
                onFiles={picked => void uploadAll(picked)}
              />
            </>
          )}
        </MwRow>
        <FileSearchForm files={files} />
        {error && (
          <Field invalid>
            <MwFieldError>{error}</MwFieldError>
          </Field>
        )}
        {rows ? (
          <ProjectFileRows rows={rows} canEdit={canEdit} files={files} />
        ) : list.status === 'error' ? (
          <LoadFailedInline what="the files" onRetry={() => void list.refresh()} />
        ) : (
          <LoadingLine>Loading files…</LoadingLine>
        )}
      </MwStack>
      {preview && <FilePreviewDialog file={preview} onClose={files.closePreview} data-follow-ignore="" />}
    </FileDropArea>
  )
}

function FileSearchForm({ files }: { readonly files: FileActions }) {
  const { hits, isSearching, search, clearSearch } = files
  const [query, setQuery] = useState('')
  const type = (value: string) => {
    setQuery(value)
    if (!value.trim()) clearSearch()
  }
  const submit = (event: SubmitEvent) => {
    event.preventDefault()
    if (!isSearching) void search(query.trim())
  }
  return (
    <MwRow as="form" role="search" gap={2} wrap={false} onSubmit={submit}>
      <MwStack grow>
        <Input
          type="search"
          aria-label="Search project files"
          placeholder="Search file names and text…"
          maxLength={MAX_QUERY}
          value={query}
          onValueChange={type}
        />
      </MwStack>
      <OutlineButton type="submit" disabled={isSearching}>
        {isSearching ? 'Searching…' : 'Search'}
      </OutlineButton>
      {hits && (
        <Button variant="ghost" onClick={() => type('')}>
          Clear
        </Button>
      )}
    </MwRow>
  )
}

const MAX_QUERY = 200

type RowsProps = { readonly rows: readonly FileRow[]; readonly canEdit: boolean; readonly files: FileActions }

function ProjectFileRows({ rows, canEdit, files }: RowsProps) {
  const { hits, busyId, openPreview, openDownload, removeFile } = files
  if (rows.length === 0) {
    return (
      <Note role="status">
        {hits ? 'No matching files found.' : 'No files uploaded yet. Drag and drop files here or click Upload files.'}
      </Note>
    )
  }
  return (
    <MwItemGroup variant="bordered" aria-label="Project files list">
      {rows.map(({ file, snippet }) => {
        const { id, name, contentType, size } = file
        const action = (label: string, act: (file: StoredFile) => Promise<void>) => (
          <QuietButton aria-label={`${label} ${name}`} disabled={busyId === id} onClick={() => void act(file)}>
            {label}
          </QuietButton>
        )
        return (
          <Item key={id}>
            <MwItemContent>
              <MwItemTitle wrap>
                {name}
                <SmallBadge style={{ flexShrink: 0, whiteSpace: 'nowrap' }}>{fileSizeText(size)}</SmallBadge>
              </MwItemTitle>
              <MwItemDescription>{snippet ?? contentType}</MwItemDescription>
            </MwItemContent>
            <MwItemActions>
              {isPreviewable(name, contentType) && action('Preview', openPreview)}
              {action('Download', openDownload)}
              {canEdit && action('Remove', removeFile)}
            </MwItemActions>
          </Item>
        )
      })}
    </MwItemGroup>
  )
}
