import type { Attributes } from '#kit/core/parts/part.ts'

/** What a field knows of the control inside it. */
export type FieldState = {
  readonly disabled: boolean
  readonly name: string | undefined
  /** Whether the page itself calls the value invalid; the browser's own checks count only where it doesn't say. */
  readonly external: boolean | undefined
  readonly focused: boolean
  /** The browser's checks have been shown to the person. */
  readonly revealed: boolean
  readonly formDisabled: boolean
  readonly validity: { readonly valid: boolean; readonly flags: readonly string[]; readonly message: string }
  /** Ids of the elements that are on the page. */
  readonly labels: readonly string[]
  readonly descriptions: readonly string[]
  readonly errors: readonly string[]
  /** The three lists are filled. */
  readonly bound: boolean
  readonly controlId: string | null
  readonly labelable: boolean
  readonly namedByContent: boolean
  readonly required: boolean
}

/** Whether the person sees what the checks say. */
export const isValidityShown = ({ external, revealed }: FieldState) => external ?? revealed
export const isFieldInvalid = ({ external, validity }: FieldState) => external ?? !validity.valid

/** What every part of a field shows of its state. */
export function fieldStatus(state: FieldState) {
  const isShown = isValidityShown(state)
  const isInvalid = isFieldInvalid(state)
  return {
    disabled: state.disabled || state.formDisabled,
    required: state.required,
    focused: state.focused,
    invalid: isShown && isInvalid,
    valid: state.external === undefined && isShown && !isInvalid,
  }
}

export function fieldStatusAttributes(state: FieldState): Attributes {
  const flags = Object.entries(fieldStatus(state))
  return Object.fromEntries(flags.map(([name, isSet]) => [`data-${name}`, isSet ? '' : null]))
}

export type FieldControlIds = {
  /** The id that the control has already. */
  readonly id?: string
  /** What the page itself describes it by. */
  readonly describedBy?: string
}

/** What ties a control to the field with the given id. */
export function fieldControlAttrs(
  fieldId: string,
  state: FieldState,
  { id = `${fieldId}-control`, describedBy }: FieldControlIds,
): Attributes {
  const { labels, descriptions, errors } = state.bound ? state : expectedIds(fieldId, state)
  const isInvalid = fieldStatus(state).invalid
  return {
    id,
    'aria-labelledby': joinIds(labels.length > 0 && state.namedByContent ? [...labels, id] : labels),
    'aria-describedby': joinIds([describedBy, ...descriptions, ...errors]),
    'aria-invalid': isInvalid ? 'true' : null,
    disabled: state.disabled ? '' : null,
    ...fieldStatusAttributes(state),
  }
}

/** The ids that the parts of a field will have, for what is rendered before they are there. */
function expectedIds(fieldId: string, state: FieldState) {
  const { invalid, disabled } = fieldStatus(state)
  return {
    labels: [`${fieldId}-label`],
    descriptions: [`${fieldId}-description`],
    errors: invalid && !disabled ? [`${fieldId}-error`] : [],
  }
}

const joinIds = (ids: readonly (string | undefined)[]) => ids.filter(Boolean).join(' ') || null

/** Whether the kit made all of the ids: a name of the page's own says more than a field's label. */
export const isMadeByKit = (ids: string) => ids.split(/\s+/).every(id => id.startsWith('ui-sdk-'))
