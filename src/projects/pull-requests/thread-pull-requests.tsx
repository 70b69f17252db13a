import * as stylex from '@stylexjs/stylex'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { Meta, Text } from '#design/type/text.tsx'
import type { PullRequest } from '#modules/pull-request/data.ts'
import { pullLabel } from '../rows/work-rows.ts'
import { pullRequestSummary } from './pull-request-look.ts'
import { PullRequestBadges, PullRequestButtons, PullRequestPill } from './pull-request-parts.tsx'
import { type PullRequestActions, usePullRequestActions } from './use-pull-request-actions.ts'
import { usePullRequests } from './use-pull-requests.ts'

type ThreadPullRequestsProps = {
  readonly threadId: string
  /** The project. */
  readonly placeId: string
  readonly canEdit: boolean
}

/** The pull requests of one thread, above its chat. */
export function ThreadPullRequests({ threadId, placeId, canEdit }: ThreadPullRequestsProps) {
  const { data = [] } = usePullRequests(placeId)
  const actions = usePullRequestActions(canEdit)
  const pulls = data.filter(pull => pull.threadId === threadId)
  return pulls.map(pull => <PullRequestRow key={pull.id} pull={pull} showRepo={pulls.length > 1} actions={actions} />)
}

type PullRequestRowProps = {
  readonly pull: PullRequest
  /** It is one of several. */
  readonly showRepo: boolean
  readonly actions: PullRequestActions
}

const PullRequestRow = ({ pull, showRepo, actions }: PullRequestRowProps) => (
  <MwStack as="section" aria-label={`Pull request #${pull.number}`} paddingInline={4}>
    <MwRow gap={2} wrap={false}>
      <div className={whole}>
        <PullRequestPill pull={pull} lead={`${pullLabel(pull.number, pull.repository.name, showRepo)} `} />
      </div>
      <Text variant="label" title={pull.title} {...stylex.props(styles.line)}>
        {pull.title}
      </Text>
      <PullRequestBadges pull={pull} />
    </MwRow>
    <MwRow gap={2} justify="between">
      <Meta {...stylex.props(styles.words)}>{pullRequestSummary(pull)}</Meta>
      <MwRow wrap={false} className={whole}>
        <PullRequestButtons pull={pull} actions={actions} />
      </MwRow>
    </MwRow>
  </MwStack>
)

const styles = stylex.create({
  whole: { flexShrink: 0 },
  line: { overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' },
  words: { minWidth: 0, overflowWrap: 'anywhere' },
})
const { className: whole } = stylex.props(styles.whole)
