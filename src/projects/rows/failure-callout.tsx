import { Callout, MwCalloutDescription, MwCalloutTitle } from '#design/notices/callout.tsx'

type FailureCalloutProps = { readonly title?: string; readonly children: string | undefined }

/** Says what didn't work, if anything. */
export const FailureCallout = ({ title, children }: FailureCalloutProps) =>
  children !== undefined && (
    <Callout role="alert" variant="destructive">
      {title && <MwCalloutTitle>{title}</MwCalloutTitle>}
      <MwCalloutDescription>{children}</MwCalloutDescription>
    </Callout>
  )
