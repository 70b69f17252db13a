import type { ReorderEvent } from '#kit/behaviours/reorder/reorder-announcement.ts'
import type { ReorderDetails } from '#kit/behaviours/reorder/reorder-options.ts'
import { placeOf } from '#kit/behaviours/reorder/item-lists.ts'
import { prepareAnnouncers } from '#kit/collections/announcer.ts'
import { kind } from '#kit/core/declaring/declaration.ts'
import { defineComponent } from '#kit/core/declaring/define-component.ts'
import type { ChangeDetails } from '#kit/core/state/change.ts'
import { partSelects } from '#kit/core/state/selections.ts'
import { type BoardState, type BoardValue, createBoardApi } from './board-api.ts'

/** A step of a move, as it is spoken. */
export type BoardAnnouncement = ReorderEvent

const options = {
  value: kind<BoardValue>('value'),
  defaultValue: kind<BoardValue>('value'),
  onValueChange: kind<(value: BoardValue, details: ChangeDetails<ReorderDetails>) => void>('callback'),
  /** The columns from left to right. */
  order: kind<readonly string[]>('value'),
  /** Whether the card may enter the column. */
  accepts: kind<(card: string, column: string) => boolean>('value'),
  /** Whether the card can't be picked up. */
  disabled: kind<(card: string) => boolean>('value'),
  /** Spoken names; a card's is otherwise its text, a column's its key. */
  label: kind<(card: string) => string>('value'),
  listLabel: kind<(column: string) => string>('value'),
  message: kind<(announcement: BoardAnnouncement) => string>('value'),
  controller: 'value',
} as const
export type BoardOptions = typeof options

const COARSE = '(any-pointer: coarse)'
const EMPTY: readonly string[] = []

/** What the board shows: the move in progress, else what is committed. */
const shownValue = ({ value, moving }: BoardState): BoardValue => moving?.lists ?? value
const isMoving = ({ moving }: BoardState, card: string) => moving?.key === card
const isDragged = (state: BoardState, card: string) => isMoving(state, card) && state.moving?.pointer === true
const instructionsId = (id: string) => `${id}-instructions`

/** A card is about which one moves and how, not about where it is. */
const cardSelects = partSelects({ value: [], grip: [], moving: ['key', 'pointer'] })

/** Columns of cards that people move by keyboard and by pointer. */
export const board = defineComponent({
  name: 'board',
  options,
  state: ({ value, defaultValue }): BoardState => ({ value: value ?? defaultValue ?? {}, moving: null, grip: false }),
  sync: ({ value }) => value && { value },
  api: context => createBoardApi(context),
  slots: define => ({
    root: define({
      state: state => ({ value: shownValue(state), moving: state.moving?.key, grip: state.grip }),
      attrs: ({ moving }) => ({ 'data-moving': moving ? '' : null }),
      bind: element => prepareAnnouncers(element.ownerDocument),
    }),
    column: define({
      props: { value: 'string' },
      selects: partSelects({ value: [], grip: [], moving: ['key', 'lists'] }),
      attrs: ({ moving }, { key }) => ({
        'data-drag-over': moving && placeOf(moving.lists, moving.key)?.list === key ? '' : null,
      }),
      bind: (element, { api, key }) => api.transfer.bindList(element, key),
    }),
    list: define({
      props: { value: { kind: 'string', from: 'column', required: true } },
      role: 'list',
      selects: partSelects({ value: ({ key }) => [key], grip: [], moving: ['lists'] }),
      state: (state, { key }) => ({ items: shownValue(state)[key] ?? EMPTY }),
    }),
    card: define({
      props: {
        value: 'string',
        /** It holds an action, which takes its place for keyboard and focus. */
        interactive: 'boolean',
      },
      role: 'listitem',
      focus: 'tab-stop',
      keys: ['Space', 'Enter', 'Escape', 'ArrowUp', 'ArrowDown', 'ArrowLeft', 'ArrowRight', 'Home', 'End'],
      selects: cardSelects,
      state: (state, { key }) => ({ moving: isMoving(state, key), dragging: isDragged(state, key) }),
      attrs: (state, { id, key, props }) => ({
        tabindex: props.interactive ? null : '0',
        'aria-describedby': props.interactive ? null : instructionsId(id),
        'data-moving': isMoving(state, key) ? '' : null,
        'data-dragging': isDragged(state, key) ? '' : null,
      }),
      on: {
        keydown: (event, { api, key, el, props }) => {
          if (event.target === el && !props.interactive) api.transfer.keydown(event, key)
        },
        // A finger scrolls; only the handle lets it drag.
        pointerdown: (event, { api, key }) => {
          if (event.pointerType === 'mouse' || isOnHandle(event)) api.transfer.pointerdown(event, key)
        },
        focusout: (_, { api, key }) => api.leave(key),
      },
      bind: (element, { api, key, props }) => (props.interactive ? undefined : api.transfer.bindItem(element, key)),
    }),
    'card-action': define({
      props: { value: { kind: 'string', from: 'card', required: true } },
      focus: 'tab-stop',
      selects: cardSelects,
      attrs: (state, { id, key }) => ({
        draggable: 'false',
        'aria-describedby': instructionsId(id),
        'data-moving': isMoving(state, key) ? '' : null,
      }),
      on: {
        keydown: (event, { api, key, el, store }) => {
          // Enter presses the action.
          const isPress = event.key === 'Enter' && !store.get().moving
          if (event.target === el && !isPress) api.transfer.keydown(event, key)
        },
      },
      bind: (element, { api, key }) => api.transfer.bindItem(element, key),
    }),
    'card-handle': define({
      props: { value: { kind: 'string', from: 'card' } },
      selects: partSelects({ value: [], grip: [], moving: [] }),
      attrs: () => ({ 'aria-hidden': 'true' }),
      bind: (_, { store }) => {
        const coarse = matchMedia(COARSE)
        const update = () => store.set({ grip: coarse.matches })
        update()
        coarse.addEventListener('change', update)
        return () => coarse.removeEventListener('change', update)
      },
    }),
    instructions: define({
      selects: partSelects({ value: [], moving: [] }),
      state: ({ grip }) => ({ grip }),
      attrs: (_, { id }) => ({ id: instructionsId(id), hidden: '' }),
    }),
  }),
  agent: { actions: ['move'], items: api => api.items() },
})

const HANDLE = '[data-slot="board-card-handle"]'
const isOnHandle = ({ target }: Event) => target instanceof Element && target.closest(HANDLE) !== null
