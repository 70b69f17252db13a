import { bindParts } from '#kit/core/react/bind-parts.ts'
import { defineComponent } from '#kit/core/declaring/define-component.ts'
import { bindLabel } from './bind-label.ts'
import { onLabelMouseDown, pressLabel } from './label-target.ts'

/** Names any control, also those that the browser can't label. */
const label = defineComponent({
  name: 'label',
  state: () => ({}),
  api: () => ({}),
  slots: define => ({
    root: define({
      attrs: (_, { id }) => ({ id }),
      on: { mousedown: (event, { el }) => el && onLabelMouseDown(event, el) },
      press: ({ el }, event) => el && pressLabel(event, el),
      bind: bindLabel,
    }),
  }),
  agent: { shown: () => false },
})

export const { Root: LabelRoot } = bindParts(label, { root: 'label' })
