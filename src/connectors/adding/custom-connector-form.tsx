import { type SubmitEvent, useState } from 'react'
import { Button } from '#design/button/button.tsx'
import { LabelledField, MwFieldDescription } from '#design/fields/field.tsx'
import { Input } from '#design/fields/input.tsx'
import { Disclosure, MwDisclosurePanel, MwDisclosureTrigger } from '#design/layout/disclosure.tsx'
import { MwDialogBody, MwDialogFooter } from '#design/overlays/dialog-parts.tsx'
import { DialogForm } from '#src/forms/dialog-form.tsx'
import { FormError } from '#src/forms/form-notes.tsx'
import { SubmitButton } from '#src/forms/submit-button.tsx'
import type { ConnectorRowData } from '../connector-source.ts'
import { checkCustomConnector, type CustomConnector } from './check-connector.ts'
import { focusFirstField } from './focus-first-field.ts'
import type { ConnectorAddingState } from './use-connector-adding.ts'

type CustomConnectorFormProps = {
  readonly adding: ConnectorAddingState
  readonly taken: readonly ConnectorRowData[]
  readonly onBack: () => void
}

/** For a server that isn't in the directory. */
export function CustomConnectorForm({ adding, taken, onBack }: CustomConnectorFormProps) {
  const { pending, error, setError, add } = adding
  const [typed, setTyped] = useState<CustomConnector>({ name: '', url: '', token: '' })
  const change = (changes: Partial<CustomConnector>) => setTyped(current => ({ ...current, ...changes }))
  const changeAndClear = (changes: Partial<CustomConnector>) => {
    change(changes)
    setError('')
  }
  const submit = (event: SubmitEvent) => {
    event.preventDefault()
    const checked = checkCustomConnector(typed, taken)
    if (checked.problem !== undefined) return setError(checked.problem)
    const { name, url, settings } = checked
    void add({ name, url }, settings)
  }
  return (
    <DialogForm ref={focusFirstField} aria-label="Custom connector" noValidate onSubmit={submit}>
      <MwDialogBody>
        <LabelledField label="Name">
          <Input
            maxLength={40}
            placeholder="Tracker"
            autoComplete="off"
            value={typed.name}
            onValueChange={name => changeAndClear({ name })}
          />
        </LabelledField>
        <LabelledField label="Remote MCP server link">
          <Input
            type="url"
            maxLength={500}
            placeholder="https://tracker.example.com/mcp"
            autoComplete="off"
            value={typed.url}
            onValueChange={url => changeAndClear({ url })}
          />
        </LabelledField>
        <Disclosure>
          <MwDisclosureTrigger>Advanced settings</MwDisclosureTrigger>
          <MwDisclosurePanel>
            <LabelledField label="Bearer token" data-agent-secret="">
              <Input
                type="password"
                autoComplete="off"
                maxLength={2000}
                placeholder="Paste an API key or bearer token"
                value={typed.token}
                onValueChange={token => change({ token })}
              />
              <MwFieldDescription>
                Optional. Stored on the server and sent as an Authorization header; never shown again.
              </MwFieldDescription>
            </LabelledField>
          </MwDisclosurePanel>
        </Disclosure>
        <FormError>{error}</FormError>
      </MwDialogBody>
      <MwDialogFooter>
        <Button variant="ghost" onClick={onBack}>
          Back
        </Button>
        <SubmitButton busy={pending !== ''} data-agent-confirm="Connects an outside server to everybody here">
          {pending ? 'Adding…' : 'Add'}
        </SubmitButton>
      </MwDialogFooter>
    </DialogForm>
  )
}
