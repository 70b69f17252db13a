import { type FieldState, fieldOptions, isLocked, syncField } from '#kit/collections/list-parts/field-state.ts'
import type { ChangeDetails } from '#kit/core/state/change.ts'
import { kind, type OptionValues } from '#kit/core/declaring/declaration.ts'
import type { UndoSettings } from '../undo-history.ts'
import { parseTokens, type TokenCodec } from './token-text.ts'
import { type NewToken, normalizeTokenValue, type Token, type TokenInputValue } from './token-value.ts'

type GivenValue = readonly (string | NewToken)[]

export type TokenChangeDetails = ChangeDetails<{
  /** The tokens that the change takes away. */
  readonly removed: readonly Token[]
  /** What the browser calls the edit, when it was asked for one. */
  readonly inputType?: string
}>

export const tokenInputOptions = {
  /** Agents give token text. */
  value: (text: string | null | undefined): GivenValue | undefined =>
    text === null || text === undefined ? undefined : parseTokens(text),
  defaultValue: kind<GivenValue>('value'),
  onValueChange: kind<(value: TokenInputValue, details: TokenChangeDetails) => void>('callback'),
  onSubmit: kind<(value: TokenInputValue, details: { readonly event?: Event }) => void>('callback'),
  /** "enter" unless given; any other value asks for the command key as well. */
  submitShortcut: 'string',
  /** What Backspace makes of a token: nothing, a selected token first, or the text that it was typed as. */
  tokenDeletion: kind<'whole' | 'select' | 'revert'>('string'),
  /** Whether tokens are copied as their labels into other programs' text. */
  copy: kind<'label'>('string'),
  codec: kind<TokenCodec>('value'),
  getTokenDescription: kind<(token: Token) => string | undefined>('value'),
  history: kind<UndoSettings>('value'),
  ...fieldOptions,
  controller: 'value',
} as const
export type TokenInputOptions = OptionValues<typeof tokenInputOptions>

export type TokenInputState = FieldState & {
  value: TokenInputValue
  /** Known apart from the value, so that typing renders no part. */
  empty: boolean
  /** What a form reset brings back. */
  initial: TokenInputValue
  /** The ids of the selected tokens, between spaces. */
  selected: string
  /** Rises when token hosts come, go or show something else. */
  hosts: number
  /** The page draws the tokens. */
  custom: boolean
}

const NOTHING: TokenInputValue = []

export const initialState = (options: TokenInputOptions): TokenInputState => ({
  ...valueState(options.value ?? options.defaultValue ?? NOTHING),
  initial: normalFormOf(options.defaultValue ?? NOTHING),
  selected: '',
  hosts: 0,
  custom: false,
  formDisabled: false,
  ...syncField(options),
})

export const stateOfOptions = (options: TokenInputOptions): Partial<TokenInputState> => ({
  ...syncField(options),
  ...(options.value && valueState(options.value)),
  ...(options.defaultValue && { initial: normalFormOf(options.defaultValue) }),
})

function valueState(given: GivenValue) {
  const value = normalFormOf(given)
  return { value, empty: value.length === 0 }
}

const normalForms = new WeakMap<GivenValue, TokenInputValue>([[NOTHING, NOTHING]])

/** A page that passes back the list that it got keeps the ids of its tokens. */
export const normalFormOf = (value: GivenValue): TokenInputValue =>
  normalForms.get(value) ?? noteNormalForm(normalizeTokenValue(value), value)

/** Notes that the value is in normal form, and whose it is. */
export function noteNormalForm(value: TokenInputValue, given: GivenValue = value): TokenInputValue {
  normalForms.set(given, value)
  normalForms.set(value, value)
  return value
}

export const isEditable = (state: TokenInputState) => !isLocked(state)
