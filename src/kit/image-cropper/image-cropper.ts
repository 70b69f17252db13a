import { kind } from '#kit/core/declaring/declaration.ts'
import { defineComponent } from '#kit/core/declaring/define-component.ts'
import { liveAttrs } from '#kit/core/parts/live-attributes.ts'
import { bindPicture, bindViewport } from './bind-picture.ts'
import {
  commonAttrs,
  controlAttrs,
  draggingAttrs,
  handleAttrs,
  type HandlePosition,
  liveHandleAttrs,
  liveImageAttrs,
  liveSelectionAttrs,
  liveViewportAttrs,
  partState,
  selectionAttrs,
  viewportAttrs,
} from './cropper-attributes.ts'
import { cropperOptions, type CropperState, initialState, settingsOf, zoomOf } from './cropper-state.ts'
import { createImageCropperApi, type FlipDirection } from './image-cropper-api.ts'

const KEYS = ['ArrowLeft', 'ArrowRight', 'ArrowUp', 'ArrowDown'].flatMap(key => [key, `shift+${key}`])
const EDIT_KEYS = [...KEYS, '+', '-', '=', 'r', 'shift+R']

const HANDLE = '[data-slot="image-cropper-handle"]'
const isOnHandle = ({ target }: Event) => target instanceof Element && target.closest(HANDLE) !== null

type HandleView = { readonly props: { readonly position?: HandlePosition } }
const positionOf = ({ position = 'se' }: HandleView['props']) => position

/** Lets a person choose the part of a picture that is kept. */
export const imageCropper = defineComponent({
  name: 'image-cropper',
  options: cropperOptions,
  state: initialState,
  sync: settingsOf,
  live: ['crop', 'box', 'dragging'],
  api: context => createImageCropperApi(context),
  slots: define => ({
    root: define({
      role: 'group',
      state: partState,
      attrs: state => ({ ...commonAttrs(state), 'aria-busy': state.status === 'loading' ? 'true' : null }),
      live: liveAttrs(draggingAttrs),
    }),
    viewport: define({
      state: partState,
      attrs: viewportAttrs,
      live: liveAttrs(liveViewportAttrs),
      on: {
        pointerdown: (event, { el, api }) => el && api.internal.pressViewport(event, el),
        wheel: (event, { el, api }) => el && api.internal.wheel(event, el),
      },
      bind: (element, { api }) => bindViewport(element, api.internal.measure),
    }),
    image: define({
      state: partState,
      attrs: state => ({
        ...commonAttrs(state),
        src: state.src,
        draggable: 'false',
        style: 'pointer-events:none;user-select:none',
      }),
      live: liveAttrs(liveImageAttrs),
      bind: (element, { api }) =>
        element instanceof HTMLImageElement ? bindPicture(element, api.internal) : undefined,
    }),
    selection: define({
      role: 'slider',
      focus: 'tab-stop',
      keys: EDIT_KEYS,
      state: partState,
      attrs: selectionAttrs,
      live: liveAttrs(liveSelectionAttrs),
      on: {
        keydown: (event, { api }) => {
          if (!isOnHandle(event)) api.internal.keydown(event, 'move')
        },
        pointerdown: (event, { el, api }) => {
          if (el && !isOnHandle(event)) api.internal.dragSelection(event, el, 'move')
        },
      },
    }),
    grid: define({
      state: partState,
      attrs: state => ({
        ...commonAttrs(state),
        'aria-hidden': 'true',
        style: 'position:absolute;inset:0;pointer-events:none',
      }),
      live: liveAttrs(draggingAttrs),
    }),
    handle: define({
      props: { id: 'id', position: kind<HandlePosition>('string') },
      role: 'slider',
      focus: 'tab-stop',
      keys: EDIT_KEYS,
      state: (state, { props }) => ({ ...partState(state), position: props.position }),
      attrs: (state, { props }) => handleAttrs(state, positionOf(props)),
      live: liveAttrs((state: CropperState, { props }: HandleView) => liveHandleAttrs(state, positionOf(props))),
      on: {
        keydown: (event, { props, api }) => api.internal.keydown(event, positionOf(props)),
        pointerdown: (event, { el, props, api }) => el && api.internal.dragSelection(event, el, positionOf(props)),
      },
    }),
    zoom: define({
      state: partState,
      attrs: state => ({
        ...controlAttrs(state),
        type: 'range',
        min: '1',
        max: String(state.maxZoom),
        step: 'any',
        'aria-label': 'Zoom',
      }),
      live: liveAttrs((state: CropperState) => ({ 'aria-valuetext': `${Math.round(zoomOf(state) * 100)}%` })),
      bind: (element, { api }) => (element instanceof HTMLInputElement ? api.internal.bindZoom(element) : undefined),
    }),
    rotate: define({
      state: partState,
      attrs: state => ({ ...controlAttrs(state), type: 'button' }),
      press: ({ api }, event) => void api.rotate(1, { reason: 'rotate-press', event }),
    }),
    flip: define({
      props: { id: 'id', direction: kind<FlipDirection>('string') },
      state: partState,
      attrs: (state, { props }) => ({
        ...controlAttrs(state),
        type: 'button',
        'data-direction': props.direction ?? 'horizontal',
      }),
      press: ({ props, api }, event) => void api.flip(props.direction, { reason: 'flip-press', event }),
    }),
  }),
  controlled: ['crop'],
  commits: ['crop'],
  agent: { actions: ['setCrop', 'rotate', 'flip', 'setZoom'] },
})
