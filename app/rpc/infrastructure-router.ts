import {
  infrastructureTransferDownloadInput,
  type InfrastructureTransferDownload,
} from '#src/lib/infrastructure-image-transfer.ts'
import { defineRouter } from '../runtime/procedure.ts'
import type { DesktopSession } from '../session.ts'
import { procedure } from './procedure.ts'

/** Downloads that belong to the main window. */
export type WindowDownloads = {
  downloadInfrastructureFile(input: InfrastructureTransferDownload, token: string | null): Promise<void>
  cancelInfrastructureDownload(input: InfrastructureTransferDownload): void
}

/** Saves files of a project's infrastructure; a failure reaches the page with its sentence. */
export const infrastructureRouter = (session: Pick<DesktopSession, 'pageToken'>, window: WindowDownloads) =>
  defineRouter({
    download: procedure
      .input(infrastructureTransferDownloadInput)
      .handler(async ({ input }) => window.downloadInfrastructureFile(input, await session.pageToken())),
    cancelDownload: procedure
      .input(infrastructureTransferDownloadInput)
      .handler(({ input }) => window.cancelInfrastructureDownload(input)),
  })
