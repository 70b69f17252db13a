import { kind } from '#kit/core/declaring/declaration.ts'
import { defineComponent } from '#kit/core/declaring/define-component.ts'
import { followAutoResize } from './auto-resize.ts'
import { isSubmitKey } from './submit-key.ts'
import { createTextInputApi, initialText, textOptions } from './text-control.ts'
import { textFieldSlot } from './text-field-slot.ts'

type OnSubmit = (value: string, details: { readonly event: Event }) => void

/** A native field for lines of text. */
export const textarea = defineComponent({
  name: 'textarea',
  options: {
    ...textOptions,
    autoResize: 'boolean',
    onSubmit: kind<OnSubmit>('callback'),
    submitShortcut: 'string',
  },
  state: options => ({ ...initialText(options), autoResize: options.autoResize ?? false }),
  sync: ({ value, autoResize = false }) => (value === undefined ? { autoResize } : { value, autoResize }),
  live: ['value'],
  api: context => {
    const api = createTextInputApi(context)
    const submitKey = (event: KeyboardEvent) => {
      const { submitShortcut, onSubmit } = context.options()
      if (!submitShortcut || !isSubmitKey(event, submitShortcut)) return
      const form = api.internal.control()?.form
      if (!onSubmit && !form) return
      event.preventDefault()
      if (event.repeat) return
      if (onSubmit) onSubmit(api.getValue(), { event })
      else form?.requestSubmit()
    }
    return { ...api, internal: { ...api.internal, submitKey } }
  },
  slots: define => {
    const slot = textFieldSlot(define)
    return {
      root: define({
        ...slot,
        on: { keydown: (event, view) => view.api.internal.submitKey(event) },
        bind: (element, part) => {
          const stops = [slot.bind?.(element, part), followAutoResize(element, part.store)]
          return () => stops.forEach(stop => stop?.())
        },
      }),
    }
  },
  agent: { actions: ['setValue', 'clear'] },
})
