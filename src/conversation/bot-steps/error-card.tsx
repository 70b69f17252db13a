import * as stylex from '@stylexjs/stylex'
import { Button, SmallButton } from '#design/button/button.tsx'
import { Callout, MwCalloutActions, MwCalloutDescription, MwCalloutTitle } from '#design/notices/callout.tsx'
import { MwMessageCollapsible, MwMessageFoldLine, MwMessageFoldLineHeader } from '#design/steps/fold-line.tsx'
import { dimensionTokens } from '#design/tokens/tokens.stylex.ts'
import { typography } from '#design/type/typography.ts'

type ErrorCardProps = {
  readonly message: string
  /** What to do. */
  readonly next?: string
  /** For whoever can make something of it. */
  readonly details?: string
  readonly onRetry?: () => unknown
  readonly onOpenPlan?: () => void
}

/** Why there is no reply. */
export const ErrorCard = ({ message, next, details, onRetry, onOpenPlan }: ErrorCardProps) => (
  <Callout role="alert" variant="destructive" {...stylex.props(styles.card)}>
    <MwCalloutTitle>{message}</MwCalloutTitle>
    {next && <MwCalloutDescription>{next}</MwCalloutDescription>}
    {details && (
      <MwMessageFoldLine>
        <MwMessageFoldLineHeader>Details</MwMessageFoldLineHeader>
        <MwMessageCollapsible>
          <code {...stylex.props(typography.code, styles.details)}>{details}</code>
        </MwMessageCollapsible>
      </MwMessageFoldLine>
    )}
    {(onOpenPlan ?? onRetry) && (
      <MwCalloutActions>
        {onOpenPlan && (
          <Button variant="secondary" size="small" onClick={onOpenPlan}>
            See plans
          </Button>
        )}
        {onRetry && (
          <SmallButton tone="destructive" onClick={onRetry}>
            Try again
          </SmallButton>
        )}
      </MwCalloutActions>
    )}
  </Callout>
)

const styles = stylex.create({
  card: { maxWidth: `min(100%, ${dimensionTokens.widthContentNarrow})`, width: '100%' },
  details: { overflowWrap: 'anywhere', whiteSpace: 'pre-wrap' },
})
