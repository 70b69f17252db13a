import { bindParts } from '#kit/core/react/bind-parts.ts'
import { defineComponent } from '#kit/core/declaring/define-component.ts'
import type { OptionValues } from '#kit/core/declaring/declaration.ts'

const options = { orientation: 'string', decorative: 'boolean' } as const

const fromOptions = ({ orientation, decorative }: OptionValues<typeof options>) => ({
  orientation: orientation === 'vertical' ? orientation : 'horizontal',
  decorative: decorative ?? false,
})

/** A line between things; a decorative one means nothing to assistive technology. */
const separator = defineComponent({
  name: 'separator',
  options,
  state: fromOptions,
  sync: fromOptions,
  api: () => ({}),
  slots: define => ({
    root: define({
      state: ({ orientation }) => ({ orientation }),
      role: ({ decorative }) => (decorative ? 'none' : 'separator'),
      attrs: ({ orientation, decorative }) => ({
        'aria-orientation': decorative ? null : orientation,
        'data-orientation': orientation,
      }),
    }),
  }),
  agent: { shown: () => false },
})

export const { Root: SeparatorRoot } = bindParts(separator, { root: 'div' })
