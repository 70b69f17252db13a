import { previewText } from '#src/lib/markdown/plain-text.ts'
import type { AvatarMember } from '#src/people/avatars/avatar-member.ts'
import type { MessageAuthorLook } from '../messages/message-author.ts'
import type { ThreadSummary } from '../messages/use-channel-threads.ts'

/** A post as its list draws it: a thread with the message that it began with. */
export type ForumPost = {
  readonly id: string
  readonly title: string
  readonly tags: readonly string[]
  readonly author: AvatarMember
  readonly snippet: string
  readonly replies: number
  /** When something last happened in it. */
  readonly at: number
  readonly unread: boolean
  readonly archived: boolean
}

/** Nothing for a thread whose first message can't be read. */
export function toForumPost(thread: ThreadSummary, authorOf: MessageAuthorLook): ForumPost | undefined {
  const { id, name, tags, starter, count, last_at, created_at, unread, archived } = thread
  return (
    starter && {
      id,
      title: name,
      tags,
      author: authorOf(starter),
      snippet: previewText(starter.text),
      replies: count,
      at: last_at ?? created_at,
      unread,
      archived,
    }
  )
}
