import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { toastFailure } from '#src/backend/failure-message.ts'
import { isWorking, replyText } from '../bot-reply/reply-text.ts'
import type { MessageMenuItem } from '../message-parts/message-menu.tsx'
import { withoutLinks } from '../text/reference-links.ts'
import type { MessageRowProps } from './message-row-props.ts'
import type { RowMessage } from './row-message.ts'

/** What was said, as somebody would copy it. */
const textOfMessage = ({ reply, text, forwarded }: RowMessage): string =>
  withoutLinks((reply ? replyText(reply) : text) || forwarded?.text || '').shown

export const isEditable = ({ mine, joined, reply, forwarded, poll, gif, text }: RowMessage): boolean =>
  Boolean(mine) && !joined && !reply && !forwarded && !poll && !(gif && !text)

type ItemsInput = Pick<MessageRowProps, 'm' | 'act' | 'cardId' | 'cardProjectId' | 'cardKey'>

/** Everything that can be done with a message, in order. What it can do now is read here, the action itself when chosen. */
export function messageMenuItems({ m, act, cardId, cardProjectId, cardKey }: ItemsInput): readonly MessageMenuItem[] {
  const { id, mine, outgoing, author, authorId, reply, pinned, thread } = m
  const can = act.current
  const isDeletable = can.onDelete && (mine || can.moderate?.(authorId))
  const items: (MessageMenuItem | false | undefined)[] = [
    reply && isWorking(reply) && can.onStop && { label: 'Stop', onSelect: () => act.current.onStop?.(id) },
    !can.isClosed && { label: 'Reply', onSelect: () => act.current.reply(m) },
    cardId !== undefined &&
      cardProjectId !== undefined &&
      can.onOpenCard && {
        label: cardKey ? `Open card ${cardKey}` : 'Open card',
        onSelect: () => act.current.onOpenCard?.({ id: cardId, projectId: cardProjectId }),
      },
    can.onCreateCard && {
      label: 'Create card',
      onSelect: () => act.current.onCreateCard?.({ id, text: textOfMessage(m), authorName: author.name }),
    },
    !can.isClosed && isEditable(m) && { label: 'Edit', onSelect: () => act.current.setEditing(id) },
    can.onPin
      ? { label: pinned ? 'Unpin message' : 'Pin message', onSelect: () => act.current.pin(m) }
      : can.pinHint !== undefined && { label: can.pinHint, disabled: true, onSelect: () => {} },
    can.onThread &&
      (thread || !can.isClosed) && {
        label: thread ? 'Open thread' : 'Create thread',
        // The menu would stay open until the thread is there, and take what is typed for it.
        onSelect() {
          act.current.onThread?.(id)
        },
      },
    can.onForward && { label: 'Forward', onSelect: () => act.current.onForward?.(id) },
    can.onMarkUnread &&
      !mine && {
        label: 'Mark unread',
        onSelect: () => void sayWhenDone(act.current.onMarkUnread?.(id), 'Marked unread'),
      },
    {
      label: 'Copy text',
      onSelect: () => void sayWhenDone(navigator.clipboard.writeText(textOfMessage(m)), 'Copied'),
    },
    can.onCopyLink && !outgoing && { label: 'Copy link', onSelect: () => act.current.onCopyLink?.(id) },
    can.onReport &&
      !mine &&
      !outgoing &&
      author.spoken === undefined && {
        label: 'Report',
        onSelect: () => act.current.onReport?.({ id, name: author.name }),
      },
    isDeletable && {
      label: 'Delete',
      destructive: true,
      onSelect: withShift => act.current.askDelete(m, withShift),
    },
  ]
  return items.filter(item => typeof item === 'object')
}

const sayWhenDone = (done: Promise<void> | undefined, text: string) =>
  toastFailure(Promise.resolve(done).then(() => defaultToaster(text)))
