import { useState } from 'react'
import { MwStack } from '#design/layout/stacks.tsx'
import { MwFieldLabel } from '#design/fields/field.tsx'
import { AutosaveField, AutosaveFieldError, AutosaveFieldInput } from './autosave-field.tsx'
import { ConfirmDialog } from './confirm-dialog.tsx'
import { FileButton } from './file-button.tsx'
import { FormError, FormHint } from './form-notes.tsx'
import { NameDialog } from './name-dialog.tsx'
import { PasswordField } from './password-field.tsx'
import { ReportDialog } from './report-dialog.tsx'

const nothing = () => {}

function Password() {
  const [value, setValue] = useState('correct horse')
  return (
    <MwStack gap={2}>
      <PasswordField value={value} onValueChange={setValue} autoComplete="off" />
      <FormHint>8 characters or more.</FormHint>
      <FormError>That password is too short.</FormError>
    </MwStack>
  )
}

export const examples = {
  password: Password,
  'saved by itself': (
    <AutosaveField value="Plants" onSave={nothing} defaultStatus="error" defaultError="Couldn’t save. Try again.">
      <MwFieldLabel>Topic</MwFieldLabel>
      <AutosaveFieldInput />
      <AutosaveFieldError />
    </AutosaveField>
  ),
  'file button': (
    <FileButton variant="outline" onFiles={nothing}>
      Upload
    </FileButton>
  ),
}

const question = { description: 'Their bots leave too.', onConfirm: nothing, onClose: nothing }
const naming = { onSubmit: nothing, onClose: nothing }

export const coveringExamples = {
  confirm: <ConfirmDialog {...question} title="Ban Ben?" action="Ban" reasonPlace="ban" />,
  'confirm by typing': (
    <ConfirmDialog {...question} title="Delete Tidepool?" action="Delete forever" typed="Tidepool" />
  ),
  'confirm by holding': <ConfirmDialog {...question} title="Delete #general?" action="Delete channel" hold />,
  name: <NameDialog {...naming} title="Create channel" action="Create" placeholder="new-channel" withType />,
  'optional name': (
    <NameDialog
      {...naming}
      title="Rename group"
      description="Leave it empty to call it after its people."
      action="Save"
      optional
    />
  ),
  report: <ReportDialog subjectId="ben" subject="Ben" serverName="Tidepool" onSend={nothing} onClose={nothing} />,
}
