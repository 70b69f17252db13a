import { fieldOptions, type FieldState, syncField } from '#kit/collections/list-parts/field-state.ts'
import type { OptionValues } from '#kit/core/declaring/declaration.ts'

export const radioLikeOptions = {
  ...fieldOptions,
  value: 'string',
  defaultValue: 'string',
  onValueChange: 'callback',
  /** Whether the arrow keys go on from the last one to the first. */
  loop: 'boolean',
  controller: 'value',
} as const
export type RadioLikeOptions = typeof radioLikeOptions

export type RadioLikeState = FieldState & {
  value: string | null
  /** What a form reset goes back to. */
  initial: string | null
  /** The value of the one that Tab reaches, once that is known. */
  stop: string | null
  /** The values whose indicators still show while they leave. */
  exiting: readonly string[]
}

export function radioLikeState(options: OptionValues<RadioLikeOptions>): RadioLikeState {
  const value = options.value ?? options.defaultValue ?? null
  return { ...syncField(options), value, initial: value, formDisabled: false, stop: null, exiting: [] }
}

export const radioLikeSync = (options: OptionValues<RadioLikeOptions>) => ({
  ...syncField(options),
  ...(options.defaultValue !== undefined && { initial: options.defaultValue }),
  ...(options.value !== undefined && { value: options.value }),
})
