import * as stylex from '@stylexjs/stylex'
import { Button } from '#design/button/button.tsx'
import { Card, MwCardBody, MwCardHeader } from '#design/card/card.tsx'
import { Skeleton } from '#design/indicators/skeleton.tsx'
import { Separator } from '#design/layout/separator.tsx'
import { FailureCallout } from '#design/notices/failure-callout.tsx'
import { EmptyState } from '#design/states/empty-state.tsx'
import { visuallyHidden } from '#design/type/text-styles.ts'

type CannotOpenProps = {
  /** Given when the person could see the thread before. */
  readonly projectName?: string
  readonly onHome: () => void
}

export const ThreadCannotOpen = ({ projectName, onHome }: CannotOpenProps) => (
  <div role="status">
    <EmptyState
      icon="lock"
      title={projectName ? `You're no longer in ${projectName}` : "You can't open this"}
      description={
        projectName
          ? 'Ask someone in it to add you back.'
          : 'It may have been removed, or you may not have access. Ask whoever sent you the link.'
      }
      action={
        // oxlint-disable-next-line jsx-a11y/no-autofocus -- there is nothing else to do here
        <Button autoFocus onClick={onHome}>
          Go home
        </Button>
      }
      {...stylex.props(styles.tall)}
    />
  </div>
)

type RetryProps = { readonly retry: () => void }

export const ThreadLoadFailed = ({ retry }: RetryProps) => (
  <FailureCallout title="Couldn’t load this thread" onRetry={retry}>
    Check your connection, then try again.
  </FailureCallout>
)

/** The thread shows, but not what the person may do with it. */
export const ThreadAbilitiesFailed = ({ retry }: RetryProps) => (
  <FailureCallout title="Couldn’t check what you can do here" onRetry={retry}>
    The thread is shown, but its actions are hidden until this works.
  </FailureCallout>
)

export const ThreadLoadingCard = () => (
  <Card role="region" aria-label="Thread" aria-busy="true">
    <MwCardHeader>
      <Skeleton length="short" />
    </MwCardHeader>
    <Separator />
    <MwCardBody>
      <span role="status" className={hidden}>
        Loading the thread
      </span>
      <Skeleton variant="block" />
    </MwCardBody>
  </Card>
)

const styles = stylex.create({ tall: { minHeight: '60vh' } })
const { className: hidden } = stylex.props(visuallyHidden)
