import { Button, OutlineButton } from '#design/button/button.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { MwHeading } from '#design/type/heading.tsx'
import { Note } from '#design/type/text.tsx'
import type { WorkspaceRequest } from './views-workspace-props.ts'

/** Tells of a view that the project's chat has been asked for. */
export const ResourceWorkspaceRequest = ({ request }: { readonly request: WorkspaceRequest | undefined }) => (
  <MwStack as="section" gap={3} aria-label="Resource workspace request">
    <MwHeading>{request?.name ?? 'Resource view'}</MwHeading>
    <Note role="status">{statusOf(request)}</Note>
    {request && (
      <MwRow gap={2}>
        <OutlineButton disabled={request.sending} onClick={request.onRetry}>
          {request.error ? 'Retry request' : 'Request again'}
        </OutlineButton>
        <Button variant="ghost" onClick={request.onExisting}>
          Browse resource data
        </Button>
      </MwRow>
    )}
  </MwStack>
)

function statusOf(request: WorkspaceRequest | undefined): string {
  if (!request) return 'No saved workspace yet. Continue in project chat or return to Graph.'
  if (request.error) return request.error
  return request.sending
    ? 'Sending your workspace request…'
    : 'Request sent to project chat. No workspace has been saved yet. Check the reply there; you can ask again if it finished without a view.'
}
