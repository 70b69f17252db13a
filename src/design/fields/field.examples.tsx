import { Checkbox, MwCheckboxIndicator } from '../choices/checkbox.tsx'
import { MwRow } from '../layout/stacks.tsx'
import { Field, MwFieldDescription, MwFieldError, MwFieldLabel, MwFieldset, MwFieldsetLegend } from './field.tsx'
import { Input } from './input.tsx'

const address = (props: Parameters<typeof Field>[0]) => (
  <Field {...props}>
    <MwFieldLabel>E-mail</MwFieldLabel>
    <Input type="email" defaultValue="mara@example" />
    <MwFieldDescription>We write to you only when somebody mentions you.</MwFieldDescription>
    <MwFieldError>This is no address.</MwFieldError>
  </Field>
)

export const examples = {
  'at rest': address({}),
  invalid: address({ invalid: true }),
  disabled: address({ disabled: true }),
  'several under one title': (
    <MwFieldset>
      <MwFieldsetLegend>Notifications</MwFieldsetLegend>
      {['Mentions', 'Replies'].map(about => (
        <Field key={about}>
          <MwRow>
            <Checkbox defaultChecked>
              <MwCheckboxIndicator />
            </Checkbox>
            <MwFieldLabel>{about}</MwFieldLabel>
          </MwRow>
        </Field>
      ))}
    </MwFieldset>
  ),
}
