import { capability } from '#modules/capability/contract.ts'
import { modulesPost } from '#src/backend/modules/modules-post.ts'
import { useModulesConnection } from '#src/backend/modules/modules-live.tsx'
import { callContract, toastFailure, withFailureMessage } from '#src/backend/backend.ts'
import { arriveAt } from '#src/host/arrival.ts'
import { textIn } from '#src/host/drafts/drafts.ts'
import { ConfirmDialog } from '#src/forms/confirm-dialog.tsx'
import { NameDialog } from '#src/forms/name-dialog.tsx'
import type { ChatNativeChannel } from '#src/places/directory/chat-channel.ts'
import { markChannelCreated } from '#src/places/directory/created-channels.ts'
import { useAsyncQuery } from '#src/records/use-async-query.ts'
import { useDialogActions } from './dialog-actions.ts'
import type { ChannelDialogProps, DialogProps, ServerDialogProps } from './dialog-props.ts'
import { ChannelAccessDialog } from './places/channel-access-dialog.tsx'
import { personSubject, seesChannel } from './places/channel-access.ts'
import { leavePlace } from './server-requests.tsx'
import { CategoryDialog } from './servers/category-dialog.tsx'
import { DeleteProjectDialog } from './servers/delete-project-dialog.tsx'
import { showProjectCleanupResult } from './servers/project-deletion-notice.ts'
import { checkProjectDeletion, deleteProjectPlace } from './servers/project-deletion.ts'
import { SlowModeDialog } from './servers/slow-mode-dialog.tsx'

const MAX_NAME_CHARS = 100
const MAX_TOPIC_CHARS = 1000

export const CreateCategory = ({ workspace: { setDialog }, onClose }: ServerDialogProps<'createCategory'>) => (
  <NameDialog
    title="Create category"
    description="It shows in the channel list once it has a channel, so you'll make its first one next."
    placeholder="Projects"
    maxLength={MAX_NAME_CHARS}
    action="Next"
    onSubmit={category => setDialog({ kind: 'createChannel', category })}
    onClose={onClose}
  />
)

export function CreateChannel({ request, server, workspace, onClose }: ServerDialogProps<'createChannel'>) {
  const { createChannel } = useDialogActions()
  const { category, type } = request
  const serverId = server._id

  return (
    <NameDialog
      title={category ? `Create a channel in ${category}` : 'Create channel'}
      placeholder="new-channel"
      maxLength={MAX_NAME_CHARS}
      action="Create"
      withType
      initialType={type}
      onSubmit={async (name, kind) => {
        const creating = withFailureMessage(
          createChannel({ serverId, name, kind, category }),
          "Couldn't create the channel.",
        )
        if (kind === 'text') arriveAt(creating)
        const channelId = await creating
        if (kind === 'voice') return channelId // one joins it, and goes nowhere
        markChannelCreated(channelId)
        workspace.navigate(`/channels/${serverId}/${channelId}`)
        return channelId
      }}
      onClose={onClose}
    />
  )
}

const idsOf = ({ _id, server_id }: ChatNativeChannel) => ({ channelId: _id, serverId: server_id })
/** As the list of channels writes it. */
const labelOf = ({ name, type }: ChatNativeChannel) => (type === 'voice' ? name : `#${name}`)

export function RenameChannel({ channel, workspace, onClose }: ChannelDialogProps<'renameChannel'>) {
  const { renameChannel } = useDialogActions()
  const { _id, name, bot_project: isProject } = channel
  return (
    <NameDialog
      title={isProject ? 'Rename project' : 'Rename channel'}
      initial={name}
      maxLength={MAX_NAME_CHARS}
      action="Save"
      onSubmit={next =>
        workspace.saveEdit(
          _id,
          next,
          (_, text, isSure) => renameChannel(idsOf(channel), text, isSure ? undefined : channel, isProject),
          "Couldn't rename the channel.",
        )
      }
      onClose={onClose}
    />
  )
}

export function ChannelTopic({ channel, workspace, onClose }: ChannelDialogProps<'channelTopic'>) {
  const { setTopic } = useDialogActions()
  return (
    <NameDialog
      title={`Topic of #${channel.name}`}
      description="Shown beside the channel's name. Leave it empty to remove it."
      initial={channel.topic}
      placeholder="What this channel is for"
      maxLength={MAX_TOPIC_CHARS}
      place={textIn(channel._id, `topic:${channel._id}`)}
      action="Save"
      optional
      onSubmit={next =>
        workspace.saveEdit(
          channel._id,
          next,
          (_, topic, isSure) => setTopic(idsOf(channel), topic, isSure ? undefined : channel),
          "Couldn't save the topic.",
        )
      }
      onClose={onClose}
    />
  )
}

export function ChannelAccess({ channel, server, workspace, onClose }: ChannelDialogProps<'channelAccess'>) {
  const { setAccess } = useDialogActions()
  const { _id, name, bot_project: isProject = false, private: isPrivate = false } = channel
  const { client } = useModulesConnection()
  // The user's own right goes last: without it they can't change the others'.
  const own = personSubject(workspace.me.id)
  const ownLast = (subjects: readonly string[]) =>
    subjects.toSorted((one, other) => Number(one === own) - Number(other === own))
  // Not a view, which may show what was so the last time.
  const grants = useAsyncQuery(`channel-access:${_id}`, () =>
    callContract(client, capability, 'list', seesChannel(server._id, _id)),
  )
  return (
    <ChannelAccessDialog
      name={name}
      project={isProject}
      serverId={server._id}
      isPrivate={isPrivate}
      viewers={grants.data?.map(({ subject }) => subject)}
      onRetry={grants.error && grants.refetch}
      people={server.members}
      viewerId={workspace.me.id}
      onSave={(next, before) => {
        onClose()
        workspace.saveEdit(
          _id,
          next,
          (_, access) => setAccess(idsOf(channel), ownLast(before), access),
          "Couldn't change who can see it.",
        )
      }}
      onClose={onClose}
    />
  )
}

export function ChannelSlowMode({ channel, onClose }: ChannelDialogProps<'channelSlowMode'>) {
  const { setSlowMode } = useDialogActions()
  return (
    <SlowModeDialog
      channel={channel.name}
      current={channel.slow_seconds ?? 0}
      onPick={seconds => toastFailure(setSlowMode(idsOf(channel), seconds), "Couldn't change slow mode.")}
      onClose={onClose}
    />
  )
}

export function ChannelCategory({ channel, server, onClose }: ChannelDialogProps<'channelCategory'>) {
  const { setCategory } = useDialogActions()
  const categories = new Set(server.channels.flatMap(({ category }) => category || []))
  return (
    <CategoryDialog
      channel={labelOf(channel)}
      categories={[...categories]}
      current={channel.category}
      onPick={category => void toastFailure(setCategory(idsOf(channel), category), "Couldn't move the channel.")}
      onClose={onClose}
    />
  )
}

export function DeleteChannel(props: DialogProps<'deleteChannel'>) {
  return props.request.project ? <DeleteProject {...props} /> : <DeletePlainChannel {...props} />
}

function DeletePlainChannel({ request, onClose }: DialogProps<'deleteChannel'>) {
  const { deleteChannel } = useDialogActions()
  const { serverId, channelId, name, voice: isVoice = false } = request
  return (
    <ConfirmDialog
      title={`Delete ${isVoice ? '' : '#'}${name}?`}
      description={isVoice ? 'This voice channel is deleted for everyone.' : 'Its messages are deleted for everyone.'}
      action="Delete channel"
      hold
      onConfirm={() => leavePlace(channelId, () => deleteChannel({ serverId, channelId }))}
      onClose={onClose}
    />
  )
}

function DeleteProject({ request, workspace, onClose }: DialogProps<'deleteChannel'>) {
  const { deleteChannel } = useDialogActions()
  const { serverId, channelId, name } = request
  const call = modulesPost
  const held = request.held === 'failed' ? undefined : request.held
  const check = useAsyncQuery(held ? undefined : `project-deletion:${channelId}`, () =>
    checkProjectDeletion({ projectId: channelId, call }),
  )
  const remove = (removeCode: boolean) =>
    deleteProjectPlace({
      projectId: channelId,
      removeCode,
      call,
      removeChannel: () => leavePlace(channelId, () => deleteChannel({ serverId, channelId })),
      afterwards: cleaned => showProjectCleanupResult(name, channelId, removeCode, cleaned),
    })
  return (
    <DeleteProjectDialog
      name={name}
      held={held ?? check.data ?? (check.error && 'failed')}
      onCheck={check.refetch}
      onDelete={remove}
      onCopyCode={() => {
        onClose()
        workspace.navigate(`/channels/${serverId}/${channelId}`)
      }}
      onClose={onClose}
    />
  )
}
