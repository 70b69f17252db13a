import * as stylex from '@stylexjs/stylex'
import { Button } from '#design/button/button.tsx'
import { Card, MwCardBody, MwCardHeader } from '#design/card/card.tsx'
import { Skeleton } from '#design/indicators/skeleton.tsx'
import { Separator } from '#design/layout/separator.tsx'
import { Callout, MwCalloutActions, MwCalloutDescription, MwCalloutTitle } from '#design/notices/callout.tsx'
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
      className={tall}
    />
  </div>
)

type RetryProps = { readonly retry: () => void }

export const ThreadLoadFailed = ({ retry }: RetryProps) => (
  <ProblemCallout title="Couldn’t load this thread" detail="Check your connection, then try again." retry={retry} />
)

/** The thread shows, but not what the person may do with it. */
export const ThreadAbilitiesFailed = ({ retry }: RetryProps) => (
  <ProblemCallout
    title="Couldn’t check what you can do here"
    detail="The thread is shown, but its actions are hidden until this works."
    retry={retry}
  />
)

type ProblemProps = Partial<RetryProps> & { readonly title: string; readonly detail: string }

export const ProblemCallout = ({ title, detail, retry }: ProblemProps) => (
  <Callout role="alert" variant="destructive">
    <MwCalloutTitle>{title}</MwCalloutTitle>
    <MwCalloutDescription>{detail}</MwCalloutDescription>
    {retry && (
      <MwCalloutActions>
        <Button variant="outline" size="small" onClick={() => retry()}>
          Try again
        </Button>
      </MwCalloutActions>
    )}
  </Callout>
)

export const ThreadLoading = () => (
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
const { className: tall } = stylex.props(styles.tall)
const { className: hidden } = stylex.props(visuallyHidden)
