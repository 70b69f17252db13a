import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { failureMessage } from '#src/backend/backend.ts'
import { useDialogActions } from './dialog-actions.ts'
import type { ChannelDialogProps } from './dialog-props.ts'
import { ForumTagsDialog, NewForumPostDialog } from './late-parts.ts'

export function NewPost({ server, channel, onClose }: ChannelDialogProps<'newPost'>) {
  const { sendPost } = useDialogActions()
  const { _id, name, tags = [] } = channel
  return (
    <NewForumPostDialog
      forumId={_id}
      forum={`#${name}`}
      tags={tags}
      maxTags={5}
      maxTitle={100}
      maxText={16_000}
      onSubmit={post => {
        const place = { serverId: server._id, channelId: _id }
        return saying('Not posted', sendPost(place, post))
      }}
      onClose={onClose}
    />
  )
}

export function ForumTags({ server, channel, onClose }: ChannelDialogProps<'forumTags'>) {
  const { setTags } = useDialogActions()
  return (
    <ForumTagsDialog
      tags={channel.tags ?? []}
      max={20}
      maxLength={20}
      onSave={tags => saying('Not saved', setTags({ serverId: server._id, channelId: channel._id }, tags, channel))}
      onClose={onClose}
    />
  )
}

/** These dialogs show no failure themselves; they only stay open. */
async function saying<Value>(outcome: string, action: Promise<Value>): Promise<Value> {
  try {
    return await action
  } catch (error) {
    defaultToaster.error(failureMessage(error, 'Something went wrong.'))
    throw new Error(outcome, { cause: error })
  }
}
