import { fileRecords } from '#modules/file/records.ts'
import { outputRecords } from '#modules/output/records.ts'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { backendUrl } from '#src/backend/backend.ts'
import { openWebLink } from '#src/lib/outside-link.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import type { Attachment } from '../card/card-links.ts'

/** Opens what is attached to a card, in a window of its own. */
export function useOpenAttachment(projectId: string) {
  const { commands } = useRecords(fileRecords)
  const { views } = useRecords(outputRecords)

  const addressOf = async ({ kind, id, url }: Attachment): Promise<string | undefined> => {
    if (url) return url
    if (kind === 'file') {
      const settled = await commands.link({ placeId: projectId, id }).result
      return settled.ok ? settled.value.path : undefined
    }
    const link = views.link({ projectId, id })
    await link.refresh()
    const { status, data } = link.getSnapshot()
    return status === 'ready' ? data?.path : undefined
  }
  return async (attachment: Attachment): Promise<void> => {
    const address = await addressOf(attachment)
    const isOpen = openWebLink(address?.startsWith('/') ? backendUrl(address) : address)
    if (!isOpen) defaultToaster.error(`Couldn’t open ${attachment.name}`)
  }
}
