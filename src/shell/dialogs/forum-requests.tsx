import { useState } from 'react'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { failureMessage } from '#src/backend/backend.ts'
import { useDialogActions } from './dialog-actions.ts'
import type { ServerDialogProps } from './dialog-props.ts'
import { ForumTagsDialog, NewForumPostDialog } from './late-parts.ts'
import { useGone } from '#src/lib/use-effects.ts'

/** The forum that was open when the dialog came, and with which it ends. Another place may be open by now. */
function useForum({ server, workspace, onClose }: ServerDialogProps<'newPost' | 'forumTags'>) {
  const [id] = useState(workspace.channel?._id)
  const forum = server.channels.find(({ _id }) => _id === id)
  useGone(forum, onClose)
  return forum
}

export function NewPost(props: ServerDialogProps<'newPost'>) {
  const { server, onClose } = props
  const channel = useForum(props)
  const { sendPost } = useDialogActions()
  if (!channel) return null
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

export function ForumTags(props: ServerDialogProps<'forumTags'>) {
  const { server, onClose } = props
  const channel = useForum(props)
  const { setTags } = useDialogActions()
  if (!channel) return null
  return (
    <ForumTagsDialog
      tags={channel.tags ?? []}
      max={20}
      maxLength={20}
      onSave={tags => saying('Not saved', setTags({ serverId: server._id, channelId: channel._id }, tags))}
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
