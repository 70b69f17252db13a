import * as stylex from '@stylexjs/stylex'
import { type ComponentProps, type ReactNode, useState } from 'react'
import { Button } from '#design/button/button.tsx'
import { MwButtonSpinner } from '#design/button/button-spinner.tsx'
import {
  MwPanelHeaderActions,
  MwPanelHeaderSubtitle,
  MwPanelHeaderTitle,
  PanelHeader,
} from '#design/frame/panel-header.tsx'
import { MwShellHeader } from '#design/frame/shell-header.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { Skeleton } from '#design/indicators/skeleton.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { Separator } from '#design/layout/separator.tsx'
import { EmptyState } from '#design/states/empty-state.tsx'
import { LoadFailed } from '#design/states/load-failed.tsx'
import { dimensionTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { writesTo } from '#src/host/arrival.ts'
import type { ForumPost } from './forum-post.ts'
import { ForumPostRow } from './forum-post-row.tsx'
import { ForumTagPicker } from './forum-tag-picker.tsx'

type ListProps = {
  readonly channelId?: string
  readonly name: string
  readonly topic?: string
  readonly tags: readonly string[]
  /** Nothing while they load. */
  readonly posts: readonly ForumPost[] | undefined
  readonly loadFailed?: ComponentProps<typeof LoadFailed>
  /** The post that is open beside the list. */
  readonly activeId?: string
  readonly leading?: ReactNode
  readonly trailing?: ReactNode
  readonly onOpen: (postId: string) => void
  readonly onNewPost?: () => void
  /** Shows more posts, if there are any. */
  readonly onMore?: () => void
  readonly loadingMore?: boolean
  /** Chosen tags that the caller keeps. */
  readonly filter?: readonly string[]
  readonly onFilterChange?: (tags: readonly string[]) => void
}

/** A forum: its posts, and how to find or start one. */
export function ForumPostList(props: ListProps) {
  const { channelId, name, topic, tags, posts, activeId, leading, trailing, onOpen, onNewPost, onMore, loadingMore } =
    props
  const [ownFilter, setOwnFilter] = useState<readonly string[]>([])
  const { filter = ownFilter, onFilterChange = setOwnFilter } = props
  const chosen = filter.filter(tag => tags.includes(tag))
  const shown = posts?.filter(post => chosen.length === 0 || chosen.some(tag => post.tags.includes(tag)))
  return (
    <div {...writesTo(channelId)} {...stylex.props(styles.pane)}>
      <MwShellHeader placement="flow" data-slot="pane-header">
        <PanelHeader>
          {leading}
          <MwPanelHeaderTitle icon="thread">{name}</MwPanelHeaderTitle>
          {topic && <MwPanelHeaderSubtitle>{topic}</MwPanelHeaderSubtitle>}
          {trailing && <MwPanelHeaderActions>{trailing}</MwPanelHeaderActions>}
        </PanelHeader>
      </MwShellHeader>
      <div {...stylex.props(styles.scroller)}>
        <MwStack gap={3} {...stylex.props(styles.column)}>
          <MwRow gap={2}>
            <Button size="small" disabled={!onNewPost} onClick={onNewPost}>
              <MwIcon name="plus" size="small" />
              New post
            </Button>
            {tags.length > 0 && (
              <>
                <Separator orientation="vertical" {...stylex.props(styles.divider)} />
                <ForumTagPicker label="Filter posts by tag" tags={tags} value={chosen} onChange={onFilterChange} />
              </>
            )}
          </MwRow>
          {!shown && (props.loadFailed ? <LoadFailed {...props.loadFailed} /> : <Waiting />)}
          {shown?.length === 0 && (
            <NoPosts filtered={chosen.length > 0} onNewPost={posts?.length === 0 ? onNewPost : undefined} />
          )}
          {shown?.map((post, index) => (
            <ForumPostRow
              key={post.id}
              post={post}
              active={post.id === activeId}
              index={index}
              onOpen={() => onOpen(post.id)}
            />
          ))}
          <MorePosts onMore={onMore} loading={loadingMore} />
        </MwStack>
      </div>
    </div>
  )
}

const Waiting = () => [0, 1, 2].map(block => <Skeleton key={block} {...stylex.props(styles.waiting)} />)

type NoPostsProps = { readonly filtered: boolean; readonly onNewPost?: () => void }

const NoPosts = ({ filtered, onNewPost }: NoPostsProps) =>
  filtered ? (
    <EmptyState
      icon="thread"
      title="No posts with those tags"
      description="Pick other tags, or none to see every post."
    />
  ) : (
    <EmptyState
      icon="thread"
      title="No posts yet"
      description="Each post is a conversation of its own, with a title and tags."
      action={onNewPost && <Button onClick={onNewPost}>Start the first post</Button>}
    />
  )

type MoreProps = { readonly onMore?: () => void; readonly loading?: boolean }

/** It stays after the last posts while it has the focus, which would be lost with it. */
function MorePosts({ onMore, loading = false }: MoreProps) {
  const [isFocused, setFocused] = useState(false)
  if (!onMore && !isFocused) return null
  const isOff = loading || !onMore
  return (
    <Button
      variant="secondary"
      size="small"
      aria-busy={loading}
      aria-disabled={isOff}
      data-disabled={isOff ? '' : undefined}
      onClick={() => {
        if (!isOff) onMore()
      }}
      onFocus={() => setFocused(true)}
      onBlur={() => setFocused(false)}
      {...stylex.props(styles.more)}
    >
      <MwButtonSpinner />
      {onMore ? 'Show older posts' : 'All posts loaded'}
    </Button>
  )
}

const styles = stylex.create({
  pane: { display: 'flex', flexDirection: 'column', height: '100%', minHeight: 0, minWidth: 0 },
  scroller: { flexGrow: 1, minHeight: 0, overflowY: 'auto', overscrollBehavior: 'contain' },
  column: {
    marginInline: 'auto',
    maxWidth: dimensionTokens.widthReadingContent,
    padding: spaceTokens.size4,
  },
  divider: { height: dimensionTokens.heightExtraSmall },
  waiting: { borderRadius: spaceTokens.size2, height: '6.5rem', width: '100%' },
  more: { alignSelf: 'center' },
})
