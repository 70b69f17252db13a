import { useId, useState } from 'react'
import { Button } from '#design/button/button.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { Spinner } from '#design/indicators/spinner.tsx'
import { Label } from '#design/type/label.tsx'
import { Meta } from '#design/type/text.tsx'
import { isNetworkFailure } from '#src/backend/failure-message.ts'
import { FormError } from '#src/forms/form-notes.tsx'
import { useBusy } from '#src/forms/use-busy.ts'
import { errorText } from '#src/lib/error-text.ts'
import { ModelPicker, type ModelPickerProps } from './model-picker.tsx'

type ModelSaveFieldProps = Pick<ModelPickerProps, 'models' | 'value' | 'disabled' | 'hidden' | 'routing'> & {
  readonly onSave: (value: string | null) => Promise<void>
}

/** Chooses what a bot runs on, and saves it when asked to. */
export function ModelSaveField({ value, onSave, disabled = false, ...picker }: ModelSaveFieldProps) {
  const id = useId()
  const [saved, setSaved] = useState(value)
  const [chosen, setChosen] = useState(value)
  const [error, setError] = useState('')
  const isOption = picker.routing?.options.some(option => option.value === chosen)
  const isValid = chosen === null || isOption || picker.models.some(model => model.id === chosen)

  const [isSaving, save] = useBusy(async () => {
    if (chosen === saved || !isValid) return
    setError('')
    try {
      await onSave(chosen)
      setSaved(chosen)
    } catch (failure) {
      const unsaved = "Couldn't save the model."
      setError(isNetworkFailure(failure) ? unsaved : errorText(failure, unsaved))
    }
  })
  return (
    <MwStack gap={1}>
      <Label htmlFor={id}>
        <Meta>Model</Meta>
      </Label>
      <MwRow gap={2} wrap={false}>
        <MwStack grow>
          <ModelPicker
            {...picker}
            id={id}
            value={chosen}
            disabled={disabled || isSaving}
            onChange={next => {
              setChosen(next)
              setError('')
            }}
          />
        </MwStack>
        {(chosen !== saved || isSaving) && (
          <Button disabled={disabled || isSaving || !isValid} onClick={() => void save()}>
            {isSaving && <Spinner />}
            {isSaving ? 'Saving' : 'Save'}
          </Button>
        )}
      </MwRow>
      {!isValid && <FormError>No longer available. Choose another.</FormError>}
      {error && <FormError>{`${error} Try again.`}</FormError>}
    </MwStack>
  )
}
