import { defineComponent } from '#kit/core/declaring/define-component.ts'
import { deriveFromOptions } from '#kit/core/declaring/derive.ts'
import { liveAttrs } from '#kit/core/parts/live-attributes.ts'
import type { Attributes } from '#kit/core/parts/part.ts'
import type { Axis } from './axis-geometry.ts'
import { createScrollArea } from './create-scroll-area.ts'
import { ROOT_PROPERTIES } from './root-properties.ts'
import {
  initialState,
  KEYS_OF,
  LIVE_KEYS,
  mainAxis,
  type ScrollAreaContext,
  scrollAreaOptions,
  type ScrollAreaState,
  settingsOf,
} from './scroll-area-state.ts'

export type ScrollbarOrientation = 'vertical' | 'horizontal'

/** A scrolling container with scrollbars of its own, which can follow its end. */
export const scrollArea = defineComponent({
  name: 'scroll-area',
  options: scrollAreaOptions,
  state: initialState,
  sync: settingsOf,
  live: LIVE_KEYS,
  api: createScrollAreaApi,
  slots: define => ({
    root: define({
      attrs: state => ({ ...overflowAttrs(state), style: 'position:relative' }),
      live: liveAttrs(scrollAttrs),
      bind: (element, { api }) => api.internal.bindRoot(element),
    }),
    viewport: define({
      attrs: state => ({
        ...overflowAttrs(state),
        style: `overflow:auto${hidesNativeBars(state) ? ';scrollbar-width:none' : ''}`,
      }),
      live: liveAttrs(scrollAttrs),
      bind: (element, { api }) => api.internal.bindViewport(element),
    }),
    content: define({
      attrs: state => ({
        ...overflowAttrs(state),
        style: [state.scrollbarsX > 0 ? 'min-width:fit-content' : '', ...OWN_PROPERTIES].join(';'),
      }),
      live: liveAttrs(scrollAttrs),
    }),
    scrollbar: define({
      props: { orientation: 'key' },
      attrs: (state, { key }) => ({
        'aria-hidden': 'true',
        'data-orientation': key,
        ...overflowAttrs(state),
        style: `${BAR_STYLE}${BAR_PLACE[axisOf(key)]}${hiddenUnless(overflows(state, key) || state.type === 'always')}`,
      }),
      live: liveAttrs((state: ScrollAreaState, { key }) => {
        const keys = KEYS_OF[axisOf(key)]
        return {
          'data-visible': flag(state[keys.visible]),
          'data-scrolling': flag(state[keys.scrolling]),
          'data-hovering': flag(state.hovering),
          'data-dragging': flag(state.dragging === axisOf(key)),
          style: state[keys.visible] ? null : 'pointer-events:none',
        }
      }),
      bind: (element, { api, key }) => api.internal.bindScrollbar(element, axisOf(key)),
    }),
    thumb: define({
      props: { id: { kind: 'id', from: 'scrollbar.orientation', required: true } },
      attrs: (state, { key }) => ({
        'data-orientation': key,
        style: `${THUMB_STYLE[axisOf(key)]}${hiddenUnless(overflows(state, key))}`,
      }),
      live: liveAttrs((state: ScrollAreaState, { key }) => ({
        'data-dragging': flag(state.dragging === axisOf(key)),
      })),
      bind: (element, { api, key }) => api.internal.bindThumb(element, axisOf(key)),
    }),
    corner: define({
      attrs: state => ({ 'aria-hidden': 'true', style: `${CORNER_STYLE}${hiddenUnless(hasCorner(state))}` }),
    }),
    'scroll-to-end': define({
      attrs: () => ({ type: 'button' }),
      live: liveAttrs((state: ScrollAreaState) => {
        const isVisible = !isAtEnd(state) && !isSticking(state)
        return { 'data-visible': flag(isVisible), inert: flag(!isVisible) }
      }),
      press: ({ api, el }, event) => {
        // At the end the button becomes inert, and would lose the focus to nowhere.
        if (el && el === el.ownerDocument.activeElement) api.internal.focusViewport()
        api.scrollToEnd()
        event.preventDefault()
      },
    }),
  }),
})

type ScrollOptions = { readonly behavior?: ScrollBehavior }
export type ScrollAreaApi = ReturnType<typeof createScrollAreaApi>

function createScrollAreaApi(context: ScrollAreaContext) {
  const { store } = context
  const area = createScrollArea(store)
  let isDestroyed = false
  deriveFromOptions(context, ['sticking'], (_, state, { stickToEnd }) =>
    stickToEnd === undefined || stickToEnd === state.stickToEnd ? undefined : { sticking: stickToEnd },
  )
  const SETTINGS = Object.keys(settingsOf({}))
  store.subscribe((_, __, changed) => {
    if (changed.some(key => SETTINGS.includes(key))) queueMicrotask(() => isDestroyed || area.refresh())
  })
  context.onDestroy(() => {
    isDestroyed = true
  })
  return {
    scrollToEnd: ({ behavior = 'smooth' }: ScrollOptions = {}) => area.scrollToEdge('end', behavior),
    scrollToStart: ({ behavior = 'smooth' }: ScrollOptions = {}) => area.scrollToEdge('start', behavior),
    isAtEnd: () => area.isAt('end'),
    isAtStart: () => area.isAt('start'),
    isSticking: () => isSticking(store.get()),
    internal: area,
  }
}

const isSticking = ({ stickToEnd, sticking }: ScrollAreaState) => stickToEnd && sticking
const isAtEnd = (state: ScrollAreaState) => state[KEYS_OF[mainAxis(state)].atEnd]
const hasCorner = (state: ScrollAreaState) =>
  state.overflowX && state.overflowY && state.scrollbarsX > 0 && state.scrollbarsY > 0
const hidesNativeBars = ({ counted, scrollbarsX, scrollbarsY }: ScrollAreaState) =>
  !counted || scrollbarsX > 0 || scrollbarsY > 0

const axisOf = (orientation: string): Axis => (orientation === 'horizontal' ? 'x' : 'y')
const overflows = (state: ScrollAreaState, orientation: string) => state[KEYS_OF[axisOf(orientation)].overflow]
const flag = (isSet: boolean) => (isSet ? '' : null)

const overflowAttrs = ({ overflowX, overflowY }: ScrollAreaState): Attributes => ({
  'data-overflow-x': flag(overflowX),
  'data-overflow-y': flag(overflowY),
})
function scrollAttrs(state: ScrollAreaState): Attributes {
  return {
    'data-at-start': flag(state[KEYS_OF[mainAxis(state)].atStart]),
    'data-at-end': flag(isAtEnd(state)),
    'data-at-x-start': flag(state.atXStart),
    'data-at-x-end': flag(state.atXEnd),
    'data-at-y-start': flag(state.atYStart),
    'data-at-y-end': flag(state.atYEnd),
    'data-scrolling': flag(state.scrollingX || state.scrollingY),
    'data-hovering': flag(state.hovering),
    'data-sticking': flag(isSticking(state)),
  }
}

/** Nothing in the content sees the values of an area around it. */
const OWN_PROPERTIES = ROOT_PROPERTIES.map(name => `${name}:initial`)
const BAR_STYLE = 'position:absolute;touch-action:none;user-select:none;-webkit-user-select:none;'
const BAR_PLACE = {
  x: 'bottom:0;inset-inline-start:0;inset-inline-end:var(--scroll-area-corner-width,0px);',
  y: 'top:0;bottom:var(--scroll-area-corner-height,0px);inset-inline-end:0;',
}
const THUMB_STYLE = {
  x: 'width:var(--scroll-area-thumb-width);transform:translate3d(var(--scroll-area-thumb-offset,0px),0,0);',
  y: 'height:var(--scroll-area-thumb-height);transform:translate3d(0,var(--scroll-area-thumb-offset,0px),0);',
}
const CORNER_STYLE =
  'position:absolute;bottom:0;inset-inline-end:0;width:var(--scroll-area-corner-width);height:var(--scroll-area-corner-height);'
const hiddenUnless = (isShown: boolean) => (isShown ? '' : 'display:none')
