import { messageRecords } from '#modules/message/records.ts'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { failureMessage } from '#src/backend/backend.ts'
import { settleCommand } from '#src/backend/modules/settle-command.ts'
import { waitHere } from '#src/lib/wait-here.ts'
import type { ContinueSource } from '#src/navigation/dialog-request.ts'
import { useAllChannels } from '#src/places/directory/use-all-channels.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { ContinueInProjectMenu, type ContinueProject } from './continue-in-project-menu.tsx'

type ContinueInProjectProps = {
  readonly source: ContinueSource
  readonly onNew?: (source: ContinueSource) => void
  readonly onOpen: (serverId: string, channelId: string) => void
}

/** Lets a conversation go on in a project: a message there leads back to it. */
export function ContinueInProject({ source, onNew, onOpen }: ContinueInProjectProps) {
  const channels = useAllChannels()
  const messages = useRecords(messageRecords).commands
  const projects = channels.data?.filter(({ _id, bot_project }) => bot_project && _id !== source.channelId)

  async function hand({ id, name }: ContinueProject) {
    const sent = messages.send(
      {
        placeId: `channel:${id}`,
        text: `Pick up from ${source.name}: ${source.link}. Read it and carry on where it left off.`,
        clientKey: handOverKey(source.channelId, id),
      },
      { direct: true },
    )
    try {
      const { isHere } = await waitHere(settleCommand(sent))
      const project = projects?.find(({ _id }) => _id === id)
      if (project && isHere) onOpen(project.server_id, id)
    } catch (error) {
      defaultToaster.error(`Couldn’t send to ${name}. ${failureMessage(error)}`)
    }
  }
  return (
    <ContinueInProjectMenu
      projects={
        projects?.map(({ _id: id, name, server_name: server }) => ({ id, name, server })) ??
        (channels.error ? null : undefined)
      }
      here={source.serverName}
      onNew={onNew && (() => onNew(source))}
      onPick={project => void hand(project)}
      onRetry={() => void channels.refetch()}
    />
  )
}

const MINUTE_MS = 60_000
/** Of each id, so that the key keeps within the 64 characters that the backend takes. */
const ID_CHARS = 20

/** Pressed twice within a minute, it is the same message. */
export const handOverKey = (sourceId: string, projectId: string, now = Date.now()): string =>
  ['continue', sourceId.slice(-ID_CHARS), projectId.slice(-ID_CHARS), Math.floor(now / MINUTE_MS)].join(':')
