import { defineComponent } from '#kit/core/declaring/define-component.ts'
import { createTextInputApi, initialText, textOptions } from './text-control.ts'
import { textFieldSlot } from './text-field-slot.ts'

/** A native field for a line of text. */
export const input = defineComponent({
  name: 'input',
  options: textOptions,
  state: initialText,
  sync: ({ value }) => (value === undefined ? undefined : { value }),
  live: ['value'],
  api: createTextInputApi,
  slots: define => ({ root: textFieldSlot(define) }),
  agent: { actions: ['setValue', 'clear'] },
})
