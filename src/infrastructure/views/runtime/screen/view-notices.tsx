import { useLayoutEffect, useRef } from 'react'
import { Callout, MwCalloutDescription, MwCalloutTitle } from '#design/notices/callout.tsx'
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
    {notice && <ActionNotice notice={notice} />}
    {formError && (
      <Callout variant="destructive" role="alert">
        <MwCalloutTitle>Couldn’t load form values</MwCalloutTitle>
        <MwCalloutDescription>{formError}</MwCalloutDescription>
      </Callout>
    )}
  </>
)

/** The answer to a press, which may have been far below. */
function ActionNotice({ notice }: { readonly notice: Notice }) {
  const { text, isError } = notice
  const callout = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    callout.current?.scrollIntoView({ block: 'nearest' })
  }, [notice])
  return (
    <Callout ref={callout} variant={isError ? 'destructive' : 'information'} role={isError ? 'alert' : 'status'}>
      <MwCalloutDescription>{text}</MwCalloutDescription>
    </Callout>
  )
}
