import { kind } from '#kit/core/declaring/declaration.ts'
import { defineComponent } from '#kit/core/declaring/define-component.ts'
import { liveAttrs } from '#kit/core/parts/live-attributes.ts'
import { createSwipeRows, type OpenSwipeRow, type SwipeDraft } from '#kit/gestures/swipe-rows.ts'

/** So much of a row's width is a full swipe, which replies at once. */
const FULL_SWIPE = 0.3

type SwipeState = { open: OpenSwipeRow | null; swiping: SwipeDraft | null }
const side = kind<'start' | 'end'>('string')
const value = { kind: 'string', from: 'row', required: true } as const

/** Messages that a finger swipes aside to answer them. */
export const messageSwipe = defineComponent({
  name: 'message-swipe',
  options: { onReply: kind<(value: string) => void>('callback') },
  state: (): SwipeState => ({ open: null, swiping: null }),
  live: ['swiping'],
  api: context => {
    const reply = (row: string) => {
      const { onReply } = context.options()
      onReply?.(row)
      return onReply !== undefined
    }
    const rows = createSwipeRows(
      { store: context.store, onDestroy: callback => context.onDestroy(callback) },
      { key: 'open', draft: 'swiping', fullSwipe: () => FULL_SWIPE, onFullSwipe: reply },
    )
    const replyByButton = (row: string) => {
      rows.close()
      reply(row)
    }
    return { internal: { rows, reply: replyByButton } }
  },
  slots: define => ({
    root: define({}),
    row: define({
      props: { value: 'key', disabled: 'boolean' },
      on: {
        pointerdown: (event, { el, key, props, api }) => {
          if (el && !props.disabled && event.pointerType !== 'mouse') api.internal.rows.pointerdown(event, key, el)
        },
      },
      bind: (element, { key, api }) => api.internal.rows.bindRow(element, key),
    }),
    content: define({
      props: { value },
      live: liveAttrs((state: SwipeState, { key, api }) => api.internal.rows.contentAttrs(state, key)),
    }),
    actions: define({
      props: { value, side },
      attrs: (state, { key, props, api }) => api.internal.rows.actionsAttrs(state, key, props.side ?? 'start'),
      bind: (element, { key, props, api }) => api.internal.rows.bindActions(element, key, props.side ?? 'start'),
    }),
    reply: define({
      props: { value },
      attrs: () => ({ type: 'button', 'aria-label': 'Reply' }),
      press: ({ key, api }) => api.internal.reply(key),
    }),
  }),
  agent: { shown: () => false },
})
