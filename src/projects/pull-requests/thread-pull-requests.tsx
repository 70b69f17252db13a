import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { Text } from '#design/type/text.tsx'
import { shortRepositoryName } from '../rows/work-rows.ts'
import { pullRequestSummary } from './pull-request-look.ts'
import { PullRequestBadges, PullRequestButtons, PullRequestPill } from './pull-request-parts.tsx'
import { usePullRequestActions } from './use-pull-request-actions.ts'
import { usePullRequests } from './use-pull-requests.ts'

type ThreadPullRequestsProps = {
  readonly threadId: string
  /** The project. */
  readonly placeId: string
}

/** The pull requests of one thread, above its chat. */
export function ThreadPullRequests({ threadId, placeId }: ThreadPullRequestsProps) {
  const { data = [] } = usePullRequests(placeId)
  const actions = usePullRequestActions()
  const pulls = data.filter(pull => pull.threadId === threadId)
  return pulls.map(pull => (
    <MwRow
      key={pull.id}
      as="section"
      aria-label={`Pull request #${pull.number}`}
      gap={2}
      paddingInline={4}
      justify="between"
    >
      <MwStack gap={1} grow>
        <MwRow gap={2}>
          <PullRequestPill
            pull={pull}
            lead={`${pulls.length > 1 ? `${shortRepositoryName(pull.repository.name)} ` : ''}#${pull.number} `}
          />
          <Text variant="label">{pull.title}</Text>
          <PullRequestBadges pull={pull} />
        </MwRow>
        <Text variant="metadata" muted>
          {pullRequestSummary(pull)}
        </Text>
      </MwStack>
      <MwRow gap={1}>
        <PullRequestButtons pull={pull} actions={actions} />
      </MwRow>
    </MwRow>
  ))
}
