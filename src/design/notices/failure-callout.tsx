import { SmallButton } from '../button/button.tsx'
import { Callout, MwCalloutActions, MwCalloutDescription, MwCalloutTitle } from './callout.tsx'

type FailureCalloutProps = {
  readonly title?: string
  readonly children: string | undefined
  readonly onRetry?: () => void
}

/** Says what didn't work, if anything. */
export const FailureCallout = ({ title, children, onRetry }: FailureCalloutProps) =>
  Boolean(children) && (
    <Callout role="alert" variant="destructive">
      {title && <MwCalloutTitle>{title}</MwCalloutTitle>}
      <MwCalloutDescription>{children}</MwCalloutDescription>
      {onRetry && (
        <MwCalloutActions>
          <SmallButton onClick={() => onRetry()}>Try again</SmallButton>
        </MwCalloutActions>
      )}
    </Callout>
  )
