import { QuietButton } from '#design/button/button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { Badge } from '#design/indicators/badge.tsx'
import { MwStatusPillDot, MwStatusPillText, StatusPill } from '#design/indicators/status-pill.tsx'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import type { PullRequest } from '#modules/pull-request/data.ts'
import { webLink } from '#src/lib/outside-link.ts'
import { useReadAgain } from '#src/lib/use-read-again.ts'
import { pullLabel } from '../rows/work-rows.ts'
import { pullRequestChip } from './pull-request-look.ts'
import type { PullRequestActions } from './use-pull-request-actions.ts'

type PillProps = {
  readonly pull: PullRequest
  /** Stands before the word for its state. */
  readonly lead?: string
}

export function PullRequestPill({ pull, lead = '' }: PillProps) {
  const { icon, tone, word, label } = pullRequestChip(pull)
  return (
    <StatusPill role="img" aria-label={label}>
      <MwStatusPillDot tone={tone}>
        <MwIcon name={icon} size="small" />
      </MwStatusPillDot>
      <MwStatusPillText>
        {lead}
        {word}
      </MwStatusPillText>
    </StatusPill>
  )
}

/** The pull requests of a thread, where there is room for no more than a word on each. */
export const PullRequestLinks = ({ pulls }: { readonly pulls: readonly PullRequest[] }) =>
  pulls.map(pull => {
    const { id, url, title, number, repository } = pull
    const name = `${title}: ${pullRequestChip(pull).label}`
    return (
      <a key={id} href={webLink(url)} target="_blank" rel="noreferrer" title={name} aria-label={name}>
        <PullRequestPill pull={pull} lead={`${pullLabel(number, repository.name, pulls.length > 1)} `} />
      </a>
    )
  })

export const PullRequestBadges = ({ pull: { state, approved, autoMerge } }: { readonly pull: PullRequest }) =>
  state === 'open' && (
    <>
      {approved && <Badge variant="success">Approved</Badge>}
      {autoMerge && <Badge>Auto-merge</Badge>}
    </>
  )

const actions = [
  { action: 'refresh', label: 'Refresh', busy: 'Refreshing…' },
  { action: 'askReview', label: 'Ask review', busy: 'Asking…' },
  { action: 'merge', label: 'Merge', busy: 'Merging…' },
] as const

type ButtonsProps = { readonly pull: PullRequest; readonly actions: PullRequestActions }

export function PullRequestButtons({ pull, actions: { canRun, running, run } }: ButtonsProps) {
  const { id, state, conflicted, url, number, headSha } = pull
  const isHeadRead = useReadAgain(headSha, 1000)
  const press = (action: (typeof actions)[number]['action']) => {
    if (action !== 'merge' || isHeadRead()) void run(action, pull)
    else defaultToaster.error(`#${number} has new commits. Press Merge again to take them along.`)
  }
  return (
    <>
      {canRun &&
        state === 'open' &&
        actions.map(({ action, label, busy }) => (
          <QuietButton
            key={action}
            disabled={running !== undefined || (action === 'merge' && conflicted)}
            data-agent-confirm={action === 'merge' ? `Merges #${number}` : undefined}
            onClick={() => press(action)}
          >
            {running === `${action}:${id}` ? busy : label}
          </QuietButton>
        ))}
      <QuietButton render={<a href={url} target="_blank" rel="noreferrer" />}>Open</QuietButton>
    </>
  )
}
