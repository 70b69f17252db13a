import { Field, MwFieldError } from '#design/fields/field.tsx'
import { Spinner } from '#design/indicators/spinner.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { Note } from '#design/type/text.tsx'

export const PreviewLoading = ({ label }: { readonly label: string }) => (
  <MwStack align="center" role="status">
    <Spinner aria-hidden="true" />
    <Note>{label}</Note>
  </MwStack>
)

export const PreviewError = ({ message }: { readonly message: string }) => (
  <Field>
    <MwFieldError match role="alert">
      {message}
    </MwFieldError>
  </Field>
)
