import type { fileRecords } from '#modules/file/records.ts'
import { backendAddress } from '#src/backend/backend-address.ts'
import { failureMessage, withFailureMessage } from '#src/backend/failure-message.ts'
import { settleCommand } from '#src/backend/modules/settle-command.ts'
import { begunHere } from '#src/lib/asked-first.ts'
import type { Records } from '#src/records/create-records.ts'
import { fetchInSession } from '#src/lib/session-scope.ts'
import { directRequest } from '#src/records/commands/direct-request.ts'

type FileCommands = Records<typeof fileRecords.contract, typeof fileRecords.spec>['commands']
type UploadCommands = Pick<FileCommands, 'begin' | 'complete'>

/** The backend reads the whole file. */
const MAX_CHECK_MS = 120_000

/** Gives a project files that its coordinator and threads can read, one after the other. The first failure ends it. */
export async function uploadProjectFiles(
  commands: UploadCommands,
  placeId: string,
  files: readonly File[],
): Promise<void> {
  for (const [uploaded, file] of files.entries()) {
    await uploadProjectFile(commands, placeId, file).catch((error: unknown) => {
      if (files.length === 1) throw error
      const why = failureMessage(error, `Couldn’t upload ${file.name}.`)
      throw new Error(`Uploaded ${uploaded} of ${files.length} files. ${why}`, { cause: error })
    })
  }
}

async function uploadProjectFile(commands: UploadCommands, placeId: string, file: File): Promise<void> {
  const { name, size } = file
  const contentType = file.type || 'application/octet-stream'
  const begun = await withFailureMessage(
    settleCommand(commands.begin({ placeId, name, contentType, size }, directRequest('file.begin', placeId))),
    `Couldn’t start uploading ${name}.`,
  )
  const answer = await begunHere(
    fetchInSession(backendAddress(begun.upload.path), {
      method: 'PUT',
      headers: { 'content-type': contentType },
      body: file,
    }),
  )
  if (!answer.ok) throw new Error(`Couldn’t upload ${name} (${answer.status}).`)
  await withFailureMessage(
    settleCommand(
      commands.complete(
        { placeId, id: begun.file.id },
        { direct: true, maxMs: MAX_CHECK_MS, requestId: `file.complete:${begun.file.id}` },
      ),
    ),
    `Couldn’t finish uploading ${name}.`,
  )
}
