import { type SubmitEvent, useState } from 'react'
import { OutlineButton } from '#design/button/button.tsx'
import { MwSelectContent, MwSelectItem, MwSelectTrigger } from '#design/choices/select.tsx'
import { LabelledField, MwFieldDescription, MwFieldError, MwFieldLabel } from '#design/fields/field.tsx'
import { Input } from '#design/fields/input.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { MutedText } from '#design/type/text.tsx'
import { saveFailureText } from '#src/backend/failure-message.ts'
import { AutosaveFieldSelect } from '#src/forms/autosave-field-select.tsx'
import { AutosaveField, AutosaveFieldError } from '#src/forms/autosave-field.tsx'
import { useBusy } from '#src/forms/use-busy.ts'
import type { EnvironmentChoice } from '../data/environment-setting.ts'

/** Stands for the project's own setup, which has no id. */
const OWN_SETUP = 'project'

type EnvironmentPickerProps = { readonly picker: EnvironmentChoice; readonly disabled: boolean }

/** Which environment a project's bots run with. Callers key it by the one in use. */
export function EnvironmentPicker({ picker, disabled }: EnvironmentPickerProps) {
  const { current, options, onPick, onCreate } = picker
  const isListed = !current || options.some(({ id }) => id === current.id)
  const listed = isListed ? options : [{ ...current, owner: 'server' }, ...options]
  return (
    <MwStack gap={3}>
      <AutosaveField<string>
        value={current?.id ?? OWN_SETUP}
        disabled={disabled}
        onSave={id => onPick(id === OWN_SETUP ? undefined : id)}
      >
        <MwFieldLabel>Environment</MwFieldLabel>
        <AutosaveFieldSelect disabled={disabled}>
          <MwSelectTrigger />
          <MwSelectContent>
            {!current && <MwSelectItem value={OWN_SETUP}>This project’s own setup</MwSelectItem>}
            {listed.map(({ id, name, owner }) => (
              <MwSelectItem key={id} value={id}>
                {`${name} · ${owner === 'server' ? 'Server' : 'Yours'}`}
              </MwSelectItem>
            ))}
          </MwSelectContent>
        </AutosaveFieldSelect>
        <MwFieldDescription>
          The setup this project’s bots run with. A thread can have its own, and the server’s environments can be shared
          across projects.
        </MwFieldDescription>
        <AutosaveFieldError />
      </AutosaveField>
      {current?.canEdit === false && (
        <MutedText>You can use this environment but can’t change it. Ask its owner, or pick another.</MutedText>
      )}
      {!disabled && <NewEnvironment onCreate={onCreate} />}
    </MwStack>
  )
}

function NewEnvironment({ onCreate }: Pick<EnvironmentChoice, 'onCreate'>) {
  const [name, setName] = useState('')
  const [failure, setFailure] = useState('')
  const type = (text: string) => {
    setName(text)
    setFailure('')
  }
  const [isAdding, add] = useBusy(async () => {
    if (!name.trim()) return
    try {
      await onCreate(name.trim())
      setName('')
    } catch (error) {
      setFailure(saveFailureText(error))
    }
  })
  const submit = (event: SubmitEvent) => {
    event.preventDefault()
    void add()
  }
  return (
    <MwRow as="form" gap={2} align="end" wrap={false} onSubmit={submit}>
      <MwStack grow>
        <LabelledField label="Name" invalid={failure !== ''}>
          <Input id="environment-name" placeholder="Staging" value={name} onValueChange={type} />
          {failure && <MwFieldError>{failure}</MwFieldError>}
        </LabelledField>
      </MwStack>
      <OutlineButton type="submit" disabled={isAdding}>
        {isAdding ? 'Adding…' : 'New environment'}
      </OutlineButton>
    </MwRow>
  )
}
