import type { DefineSlot, SlotProps } from '#kit/core/declaring/declaration.ts'
import type { Attributes } from '#kit/core/parts/part.ts'
import type { TextControlApi, TextState } from './text-control.ts'

const props = { disabled: 'boolean', readOnly: 'boolean', required: 'boolean' } as const

/** What the native field of an input and of a text area has in common. */
export const textFieldSlot = <S extends TextState, Api extends TextControlApi>(define: DefineSlot<S, Api>) =>
  define({
    props,
    state: (state, view) => flagsOf(state, view.props),
    attrs: (state, view) => flagAttributes(flagsOf(state, view.props)),
    bind: (element, part) => part.api.internal.bind(element),
  })

/** A data attribute for each flag that holds. */
export const flagAttributes = (flags: { readonly [name: string]: boolean }): Attributes =>
  Object.fromEntries(Object.entries(flags).map(([name, isSet]) => [`data-${name.toLowerCase()}`, isSet ? '' : null]))

const flagsOf = ({ filled }: TextState, { disabled, readOnly, required }: SlotProps<typeof props>) => ({
  filled,
  disabled: disabled ?? false,
  readOnly: readOnly ?? false,
  required: required ?? false,
})
