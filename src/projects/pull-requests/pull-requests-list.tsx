import { QuietButton } from '#design/button/button.tsx'
import { Skeleton } from '#design/indicators/skeleton.tsx'
import { onItemKey } from '#design/items/item-keys.ts'
import { MwItemGroup } from '#design/items/item-list.tsx'
import { Item, ItemIcon, MwItemContent, MwItemDescription, MwItemTitle } from '#design/items/item.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { FailureCallout } from '#design/notices/failure-callout.tsx'
import { EmptyState } from '#design/states/empty-state.tsx'
import { Text } from '#design/type/text.tsx'
import type { PullRequest } from '#modules/pull-request/data.ts'
import type { ThreadOpener } from '../rows/thread-item.tsx'
import { pullRequestChip, pullRequestLine } from './pull-request-look.ts'
import { PullRequestBadges, PullRequestButtons, PullRequestPill } from './pull-request-parts.tsx'
import { type PullRequestActions, usePullRequestActions } from './use-pull-request-actions.ts'
import { usePullRequests } from './use-pull-requests.ts'

type PullRequestsListProps = {
  /** The project. */
  readonly placeId: string
  readonly canEdit: boolean
  readonly threadOpener: ThreadOpener
}

/** What a project's threads want to bring into its repositories. */
export function PullRequestsList({ placeId, canEdit, threadOpener }: PullRequestsListProps) {
  const { status, data: pulls } = usePullRequests(placeId)
  const actions = usePullRequestActions(canEdit)
  if (!pulls && status === 'error') {
    return <FailureCallout>Couldn’t load the pull requests. Try again in a moment.</FailureCallout>
  }
  if (!pulls) return <Loading />
  if (pulls.length === 0) {
    return (
      <EmptyState
        icon="merge"
        title="No pull requests yet"
        description="Pull requests opened or bound by threads in this project show up here."
      />
    )
  }
  const groups = [
    { name: 'Open', rows: pulls.filter(({ state }) => state === 'open') },
    { name: 'Completed', rows: pulls.filter(({ state }) => state !== 'open') },
  ]
  return (
    <MwStack gap={4}>
      {groups.map(
        ({ name, rows }) =>
          rows.length > 0 && (
            <MwStack key={name} as="section" aria-label={name} gap={2}>
              <Text as="h2" variant="title">
                {name} ({rows.length})
              </Text>
              <MwItemGroup variant="bordered">
                {rows.map(pull => (
                  <PullRequestListRow
                    key={pull.id}
                    pull={pull}
                    actions={actions}
                    onOpenThread={threadOpener(pull.threadId)}
                  />
                ))}
              </MwItemGroup>
            </MwStack>
          ),
      )}
    </MwStack>
  )
}

type RowProps = {
  readonly pull: PullRequest
  readonly actions: PullRequestActions
  readonly onOpenThread: (() => void) | undefined
}

const PullRequestListRow = ({ pull, actions, onOpenThread }: RowProps) => (
  <Item onKeyDown={event => onItemKey(event)}>
    <ItemIcon name={pullRequestChip(pull).icon} />
    <MwItemContent>
      <MwItemTitle wrap>{pull.title}</MwItemTitle>
      <MwItemDescription wrap>{pullRequestLine(pull)}</MwItemDescription>
      <MwRow gap={2} justify="between">
        <MwRow gap={2}>
          <PullRequestPill pull={pull} />
          <PullRequestBadges pull={pull} />
        </MwRow>
        <MwRow>
          {onOpenThread && <QuietButton onClick={onOpenThread}>Thread</QuietButton>}
          <PullRequestButtons pull={pull} actions={actions} />
        </MwRow>
      </MwRow>
    </MwItemContent>
  </Item>
)

const Loading = () => (
  <MwStack gap={2} aria-busy="true">
    <Skeleton variant="card" />
    <Skeleton variant="card" />
  </MwStack>
)
