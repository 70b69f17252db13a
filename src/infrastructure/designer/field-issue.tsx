import { MwFieldError } from '#design/fields/field.tsx'

/** What is wrong with the field that it stands in. */
export const FieldIssue = ({ message }: { readonly message: string | undefined }) =>
  message && (
    <MwFieldError match role="alert" className="infra-field-error">
      {message}
    </MwFieldError>
  )
