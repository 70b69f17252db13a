import { Callout, MwCalloutDescription, MwCalloutTitle } from '#design/notices/callout.tsx'
import { FailureCallout } from '#design/notices/failure-callout.tsx'
import type { Notice } from '../actions/action-state.ts'

type NoticesProps = {
  readonly hasChangedTables: boolean
  readonly notice: Notice | undefined
  readonly formError: string | undefined
}

/** What a person should know of the view as a whole. */
export const ViewNotices = ({ hasChangedTables, notice, formError }: NoticesProps) => (
  <>
    {hasChangedTables && (
      <Callout variant="warning" role="alert">
        <MwCalloutTitle>Columns changed</MwCalloutTitle>
        <MwCalloutDescription>
          Rebuild the workspace to update this view. Its rows are hidden until the headings match.
        </MwCalloutDescription>
      </Callout>
    )}
    {notice && (
      <Callout variant={notice.isError ? 'destructive' : 'information'} role={notice.isError ? 'alert' : 'status'}>
        <MwCalloutDescription>{notice.text}</MwCalloutDescription>
      </Callout>
    )}
    <FailureCallout title="Couldn’t load form values">{formError}</FailureCallout>
  </>
)
