import { useState } from 'react'
import { IconButton } from '#design/button/icon-button.tsx'
import { MwMenuContent, MwMenuItem } from '#design/menus/menu.tsx'
import { MenuTrigger } from '#kit/menus/menu/menu-parts.tsx'
import { MenuRoot } from '#kit/menus/menu/menu-root.tsx'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { messageRecords } from '#modules/message/records.ts'
import { toastFailure } from '#src/backend/backend.ts'
import { useKeyed } from '#src/lib/kept-keys.ts'
import { toPlaceId } from '#src/places/directory/place-id.ts'
import { useAllChannels } from '#src/places/directory/use-all-channels.ts'
import { useRecords } from '#src/records/records-binding.tsx'

type ThreadProjectButtonProps = {
  readonly threadId: string
  readonly serverId: string
  /** The channel that the thread belongs to. */
  readonly parentId: string
}

/** Tells one of the server's projects of a thread. */
export function ThreadProjectButton({ threadId, serverId, parentId }: ThreadProjectButtonProps) {
  const [isOpen, setOpen] = useState(false)
  const { data: channels } = useAllChannels(isOpen)
  const { send } = useRecords(messageRecords).commands
  const keyed = useKeyed()
  const projects = channels?.filter(({ bot_project, server_id }) => bot_project && server_id === serverId)

  const add = async (projectId: string, name: string) => {
    const link = `quorvex://channels/${serverId}/${parentId}?thread=${encodeURIComponent(threadId)}`
    const told = { placeId: toPlaceId(projectId), text: `Added thread ${link}` }
    await keyed(projectId, clientKey => send({ ...told, clientKey }, { direct: true }).settled, { sent: told })
    defaultToaster(`Thread added to ${name}`)
  }
  return (
    <MenuRoot open={isOpen} onOpenChange={setOpen}>
      <MenuTrigger
        render={
          <IconButton icon="kanban" tone="muted" size="icon" aria-label="Add to project" title="Add to project" />
        }
      />
      <MwMenuContent align="end" loading={!projects}>
        {!projects && <MwMenuItem disabled>Loading projects…</MwMenuItem>}
        {projects?.length === 0 && <MwMenuItem disabled>No projects in this server yet</MwMenuItem>}
        {projects?.map(({ _id, name }) => (
          <MwMenuItem key={_id} onClick={() => void toastFailure(add(_id, name))}>
            {name}
          </MwMenuItem>
        ))}
      </MwMenuContent>
    </MenuRoot>
  )
}
