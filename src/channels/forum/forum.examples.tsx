import { ForumPostList } from './forum-post-list.tsx'
import type { ForumPost } from './forum-post.ts'
import { ForumTagsDialog } from './forum-tags-dialog.tsx'
import { NewForumPostDialog } from './new-forum-post-dialog.tsx'

const nothing = () => {}
const TAGS = ['boats', 'website', 'events']
const posts: readonly ForumPost[] = [
  ['Lights on the pier', ['boats'], 'Two of them went out in the storm. Who has the spare lamps?', 12],
  [
    'A page for the tide table',
    ['website', 'boats'],
    'People ask for it every week, and the harbour office has one.',
    3,
  ],
  ['Summer party', ['events'], 'Last year it was on the quay.', 41],
].map(([title, tags, snippet, replies], index) => ({
  id: String(title),
  title: String(title),
  tags: tags as string[],
  author: { name: ['Mara', 'Jonas', 'Priya'][index] ?? '', initials: 'MJP'[index] },
  snippet: String(snippet),
  replies: Number(replies),
  at: Date.now() - index * 5 * 3_600_000,
  unread: index === 0,
  archived: index === 2,
}))

const list = (props: Partial<Parameters<typeof ForumPostList>[0]>) => (
  <div style={{ height: 420 }}>
    <ForumPostList name="ideas" tags={TAGS} posts={posts} onOpen={nothing} onNewPost={nothing} {...props} />
  </div>
)

export const examples = {
  posts: list({ topic: 'What we could do next', activeId: 'A page for the tide table', onMore: nothing }),
  empty: list({ posts: [], tags: [] }),
  'nothing with the tags': list({ posts: [], filter: ['events'] }),
  loading: list({ posts: undefined }),
}

export const coveringExamples = {
  'a new post': (
    <NewForumPostDialog
      forumId="f1"
      forum="#ideas"
      tags={TAGS}
      maxTags={5}
      maxTitle={100}
      maxText={16_000}
      onSubmit={async () => undefined}
      onClose={nothing}
    />
  ),
  'its tags': <ForumTagsDialog tags={TAGS} max={20} maxLength={20} onSave={async () => undefined} onClose={nothing} />,
}
