import { useState } from 'react'
import type { File as StoredFile } from '#modules/file/data.ts'
import { fileRecords } from '#modules/file/records.ts'
import { backendAddress } from '#src/backend/backend-address.ts'
import { failureMessage } from '#src/backend/failure-message.ts'
import { settleCommand } from '#src/backend/modules/settle-command.ts'
import type { PreviewedFile } from '#src/conversation/files/file-preview-dialog.tsx'
import { createLatest } from '#src/lib/latest.ts'
import { openWebLink } from '#src/lib/outside-link.ts'
import { directRequest } from '#src/records/commands/direct-request.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { uploadProjectFiles } from './upload-project-files.ts'

/** A file, with the text around what was searched for. */
export type FileRow = { readonly file: StoredFile; readonly snippet?: string }

/** What can be done with the files of a place, and how far it is. */
export function useProjectFiles(placeId: string) {
  const { commands } = useRecords(fileRecords)
  const [hits, setHits] = useState<readonly FileRow[]>()
  const [busy, setBusy] = useState<{ readonly file?: string; readonly upload?: boolean; readonly search?: boolean }>({})
  const [preview, setPreview] = useState<PreviewedFile & Pick<StoredFile, 'id'>>()
  const [error, setError] = useState<string>()
  const [beginSearch] = useState(createLatest)

  async function run(work: typeof busy, task: () => Promise<void>, fallback: string) {
    setError(undefined)
    setBusy(current => ({ ...current, ...work }))
    try {
      await task()
    } catch (failure) {
      setError(failureMessage(failure, fallback))
    } finally {
      const ended = Object.fromEntries(Object.keys(work).map(name => [name, undefined]))
      setBusy(current => ({ ...current, ...ended }))
    }
  }
  const addressOf = async ({ id }: StoredFile) =>
    backendAddress((await settleCommand(commands.link({ placeId, id }))).path)

  const clearSearch = () => {
    beginSearch() // what is still searched for isn't wanted any more
    setHits(undefined)
  }
  return {
    hits,
    busyId: busy.file,
    isUploading: busy.upload === true,
    isSearching: busy.search === true,
    preview,
    error,
    clearSearch,
    closePreview: () => setPreview(undefined),
    uploadAll: async (files: readonly File[]) => {
      if (files.length === 0) return
      await run(
        { upload: true },
        () => uploadProjectFiles(commands, placeId, files),
        'Couldn’t upload the file. Try again.',
      )
    },
    search: async (query: string) => {
      if (!query) return clearSearch()
      const isLatest = beginSearch()
      const find = async () => {
        const found = await settleCommand(commands.search({ placeId, query }))
        if (isLatest()) setHits(found)
      }
      await run({ search: true }, find, 'Couldn’t search files.')
    },
    openPreview: (file: StoredFile) =>
      run(
        { file: file.id },
        async () => {
          const { id, name, contentType, size } = file
          setPreview({ id, name, contentType, size, url: await addressOf(file) })
        },
        'Couldn’t preview this file.',
      ),
    openDownload: (file: StoredFile) =>
      run(
        { file: file.id },
        async () => {
          if (!openWebLink(await addressOf(file))) throw new Error('Couldn’t open the download link.')
        },
        'Couldn’t download the file.',
      ),
    removeFile: ({ id }: StoredFile) =>
      run(
        { file: id },
        async () => {
          await settleCommand(commands.remove({ placeId, id }, directRequest('file.remove', id)))
          setHits(found => found?.filter(({ file }) => file.id !== id))
        },
        'Couldn’t remove the file.',
      ),
  }
}
