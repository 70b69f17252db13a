import type { ReactNode } from 'react'
import { SmallButton } from '#design/button/button.tsx'
import { Callout, MwCalloutActions, MwCalloutDescription, MwCalloutTitle } from '#design/notices/callout.tsx'
import type { CommandCatalog, CommandProblem, ResourceCommand } from '../../views/runtime/resource-commands.ts'
import type { CommandFailure } from './classify-command-error.ts'

type FailureProps = {
  readonly failure: CommandFailure
  readonly connectionAction: ReactNode
  readonly onRetry?: () => Promise<void>
}

/** What failed, beside the way to mend it. */
export function CommandFailureNotice({ failure, connectionAction, onRetry }: FailureProps) {
  const connection = failure.kind !== 'other' && connectionAction
  return (
    <Callout variant="destructive" role="alert">
      <MwCalloutDescription>{failure.message}</MwCalloutDescription>
      {(connection || onRetry) && (
        <MwCalloutActions>
          {connection}
          {onRetry && <RetryButton onRetry={onRetry} />}
        </MwCalloutActions>
      )}
    </Callout>
  )
}

const RetryButton = ({ onRetry }: { readonly onRetry: () => Promise<void> }) => (
  <SmallButton onClick={() => void onRetry()}>Retry commands</SmallButton>
)

const unavailableCommandTexts: Readonly<Record<CommandProblem, string>> = {
  installation_not_configured: 'This command is not configured for this installation.',
  provider_identity_unavailable: 'The resource identity is unavailable for this command.',
  schema_unavailable: 'This command’s schema is not available.',
  schema_incompatible: 'This command’s schema cannot be used safely with this resource.',
}

export const hasAvailabilityNotice = ({ available, reason, unavailable = [] }: CommandCatalog): boolean =>
  available === false || Boolean(reason) || unavailable.length > 0

type AvailabilityProps = { readonly catalog: CommandCatalog; readonly onRetry: () => Promise<void> }

/** Says which commands the connection doesn't offer, and why. */
export function CommandAvailabilityNotice({ catalog, onRetry }: AvailabilityProps) {
  const { available, reason, unavailable = [], operations } = catalog
  if (!hasAvailabilityNotice(catalog)) return null
  const hasCommands = operations.length > 0
  return (
    <Callout variant={hasCommands ? 'information' : 'warning'} aria-label="Command availability">
      <MwCalloutTitle>{hasCommands ? 'Some commands are unavailable' : 'Commands are unavailable'}</MwCalloutTitle>
      <MwCalloutDescription>
        {reason || 'The commands listed below are unavailable through this connection.'}
      </MwCalloutDescription>
      {unavailable.map(({ id, reason: problem }, index) => (
        <MwCalloutDescription key={index}>
          {id && (
            <>
              <code>{id}</code>:{' '}
            </>
          )}
          {unavailableCommandTexts[problem]}
        </MwCalloutDescription>
      ))}
      {available === false && (
        <MwCalloutActions>
          <RetryButton onRetry={onRetry} />
        </MwCalloutActions>
      )}
    </Callout>
  )
}

/** What the provider's papers say that a command needs. */
export function CommandPermissions({ permissionEvidence }: ResourceCommand) {
  const documented = permissionEvidence?.status === 'documented' && permissionEvidence.acceptedAnyOf
  return (
    <Callout role="note" aria-label="Provider permission requirements">
      <MwCalloutTitle>Provider permission requirements</MwCalloutTitle>
      <MwCalloutDescription>
        {documented
          ? `Documented alternatives — any one of: ${documented.join('; ')}.`
          : 'Permission requirements are unknown.'}{' '}
        This information doesn’t confirm this connection’s access.
      </MwCalloutDescription>
    </Callout>
  )
}
