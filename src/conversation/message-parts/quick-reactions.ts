import { createHighlightPreview } from '#kit/editing/highlight-preview.ts'
import { kind } from '#kit/core/declaring/declaration.ts'
import { defineComponent } from '#kit/core/declaring/define-component.ts'

type QuickReactionsState = { preview: string | null }

/** A row of emoji, each of which answers a message. A press can still wander to another one. */
export const quickReactions = defineComponent({
  name: 'message-quick-reactions',
  options: { onReact: kind<(emoji: string) => void>('callback') },
  state: (): QuickReactionsState => ({ preview: null }),
  api: context => {
    const react = (emoji: string) => {
      const { onReact } = context.options()
      if (!onReact) throw new Error("Reactions aren't open here.")
      onReact(emoji)
    }
    const preview = createHighlightPreview(context, { key: 'preview', slot: 'emoji', choose: react })
    return { react, internal: { preview } }
  },
  slots: define => ({
    root: define({
      role: 'group',
      attrs: () => ({ 'aria-label': 'Quick reactions', 'data-agent-confirm': 'Reacts to this message as you' }),
      on: {
        focusout: (event, { el, api }) => {
          const { preview } = api.internal
          const isInside = event.relatedTarget instanceof Node && el?.contains(event.relatedTarget)
          if (!isInside && !preview.dragging()) preview.clear({ reason: 'focus-out', event })
        },
      },
    }),
    emoji: define({
      props: { value: 'key' },
      attrs: ({ preview }, { key }) => ({
        type: 'button',
        'aria-label': `React with ${key}`,
        title: `React with ${key}`,
        'data-preview': preview === key ? '' : null,
      }),
      on: {
        pointerenter: (event, { key, api }) => {
          const { preview } = api.internal
          if (!preview.dragging()) preview.show(key, { reason: 'item-hover', event })
        },
        pointerleave: (event, { api }) => {
          const { preview } = api.internal
          if (!preview.dragging()) preview.clear({ reason: 'item-hover', event })
        },
        pointerdown: (event, { el, key, api }) => {
          if (el) api.internal.preview.pointerdown(event, key, el)
        },
        keydown: (event, { key, api }) => {
          if (api.internal.preview.keydown(event, key)) event.stopPropagation()
        },
      },
    }),
  }),
  agent: { actions: ['react'] },
})
