import type { OptionValues } from '#kit/core/declaring/declaration.ts'
import type { Attributes } from '#kit/core/parts/part.ts'

/** The options of a list component as a form control. */
export const fieldOptions = {
  disabled: 'boolean',
  readOnly: 'boolean',
  required: 'boolean',
  name: 'string',
  form: 'string',
} as const

export type FieldState = {
  disabled: boolean
  /** A fieldset around the component disables it. */
  formDisabled: boolean
  readOnly: boolean
  required: boolean
  name: string | undefined
  form: string | undefined
}

export const syncField = ({ disabled, readOnly, required, name, form }: OptionValues<typeof fieldOptions>) => ({
  disabled: disabled ?? false,
  readOnly: readOnly ?? false,
  required: required ?? false,
  name,
  form,
})

export const isDisabled = ({ disabled, formDisabled }: Pick<FieldState, 'disabled' | 'formDisabled'>) =>
  disabled || formDisabled

/** Whether the person can't change the value. */
export const isLocked = (state: Pick<FieldState, 'disabled' | 'formDisabled' | 'readOnly'>) =>
  isDisabled(state) || state.readOnly

/** What the parts of a list component show of it as a field. */
export const fieldStateAttrs = (state: FieldState): Attributes => ({
  'data-disabled': isDisabled(state) ? '' : null,
  'data-readonly': state.readOnly ? '' : null,
  'data-required': state.required ? '' : null,
})
