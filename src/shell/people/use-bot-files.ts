import { useState } from 'react'
import { file } from '#modules/file/contract.ts'
import type { File } from '#modules/file/data.ts'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { backendUrl, callContract, toastFailure } from '#src/backend/backend.ts'
import { useModulesConnection } from '#src/backend/modules/modules-live.tsx'
import type { BotProfileCardProps } from '#src/bots/profile/bot-profile-card.tsx'
import { workspacePath } from '#src/bots/workspace-path.ts'
import { saveFile } from '#src/conversation/files/download-link.tsx'

type BotFiles = Pick<BotProfileCardProps, 'files' | 'onShowFiles' | 'onDownload' | 'onDownloadAll'>

/** What a bot keeps in its place. It is read when somebody asks for it. */
export function useBotFiles(placeId: string): BotFiles {
  const { client } = useModulesConnection()
  const [known, setKnown] = useState<readonly File[]>()

  const list = () => callContract(client, file, 'list', { placeId })
  async function save({ id, name }: File) {
    const { path } = await callContract(client, file, 'link', { placeId, id })
    await saveFile(backendUrl(path), name)
  }
  async function download(wanted: string) {
    const files = known ?? (await list())
    const found = files.find(each => [workspacePath(each.name), each.name, each.id].includes(wanted))
    if (!found) throw new Error("That file isn't available.")
    await save(found)
  }
  async function downloadAll() {
    const files = await list()
    if (files.length === 0) defaultToaster.info('No files to download yet.')
    for (const each of files) await save(each)
  }
  return {
    files: known?.map(each => ({ path: workspacePath(each.name), size: each.size })),
    async onShowFiles() {
      setKnown(undefined)
      const files = await toastFailure(list())
      if (files) setKnown(files)
    },
    onDownload: path => toastFailure(download(path)),
    onDownloadAll: () => toastFailure(downloadAll()),
  }
}
