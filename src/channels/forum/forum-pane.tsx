import { type ReactNode, useMemo, useState } from 'react'
import { useMessageAuthor } from '../messages/message-author.ts'
import { useForumPosts } from '../messages/use-channel-threads.ts'
import { useLastAnswer } from '#src/lib/use-last-answer.ts'
import { loadFailure } from '#src/places/directory/directory-query.ts'
import { toForumPost } from './forum-post.ts'
import { ForumPostList } from './forum-post-list.tsx'

const POSTS_AT_ONCE = 50

/** What the screen around a forum knows of it. */
export type ForumSettings = {
  readonly tags: readonly string[]
  /** The post that is open beside the forum. */
  readonly activeId?: string
  readonly onOpen: (threadId: string) => void
  /** Missing where the person can't write. */
  readonly onNewPost?: () => void
}

type ForumPaneProps = ForumSettings & {
  readonly channelId: string
  readonly name: string
  readonly topic?: string
  readonly leading?: ReactNode
  readonly trailing?: ReactNode
}

type Wanted = { readonly channelId: string; readonly filter: readonly string[]; readonly limit: number }
const firstPosts = (channelId: string, filter: readonly string[] = []): Wanted => ({
  channelId,
  filter,
  limit: POSTS_AT_ONCE,
})

/** A channel whose conversations are posts with a title and tags. */
export function ForumPane({ channelId, tags, ...list }: ForumPaneProps) {
  const [kept, setWanted] = useState(() => firstPosts(channelId))
  const wanted = currentOf(kept, channelId, tags)
  if (wanted !== kept) setWanted(wanted)
  const { filter, limit } = wanted

  const found = useForumPosts(channelId, filter, limit)
  const answer = found.data
  const shown = useLastAnswer(answer, JSON.stringify([channelId, filter]))
  const authorOf = useMessageAuthor()
  const posts = useMemo(
    () => shown?.posts.map(thread => toForumPost(thread, authorOf)).filter(post => post !== undefined),
    [shown, authorOf],
  )
  return (
    <ForumPostList
      {...list}
      channelId={channelId}
      tags={tags}
      posts={posts}
      loadFailed={shown ? undefined : loadFailure(found, 'the posts')}
      filter={filter}
      onFilterChange={chosen => setWanted(firstPosts(channelId, chosen))}
      loadingMore={shown !== undefined && !answer}
      onMore={shown && !shown.done ? () => answer && setWanted({ ...wanted, limit: limit + POSTS_AT_ONCE }) : undefined}
    />
  )
}

/** What is looked at starts over in another forum, and when a chosen tag is gone. */
function currentOf(wanted: Wanted, channelId: string, tags: readonly string[]): Wanted {
  if (wanted.channelId !== channelId) return firstPosts(channelId)
  const filter = wanted.filter.filter(tag => tags.includes(tag))
  return filter.length === wanted.filter.length ? wanted : firstPosts(channelId, filter)
}
