import { defineComponent } from '#kit/core/declaring/define-component.ts'
import { bindParts } from '#kit/core/react/bind-parts.ts'

const readable = defineComponent({
  name: 'document',
  options: {},
  state: () => ({}),
  api: () => ({}),
  slots: define => ({ root: define({}) }),
})

/** A text that agents read under the name that `data-agent-subject` gives. What messages say comes with their menus. */
export const { Root: Readable } = bindParts(readable, { root: 'div' })
