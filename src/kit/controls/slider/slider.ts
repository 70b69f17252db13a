import { readLocale, localeOf } from '#kit/behaviours/locale.ts'
import { formatForStep, formatNumber } from '#kit/behaviours/numbers/number-format.ts'
import { fieldStateAttrs, isDisabled } from '#kit/collections/list-parts/field-state.ts'
import { defineComponent } from '#kit/core/declaring/define-component.ts'
import { bridgeNativeInput } from '#kit/core/input/form-bridges.ts'
import type { Attributes } from '#kit/core/parts/part.ts'
import { thumbBounds } from './move-thumb.ts'
import { createSliderApi } from './slider-api.ts'
import { indicatorStyle, injectEdgeStyles, sliderPercent, thumbStyle } from './slider-position.ts'
import { initialSlider, sliderOptions, type SliderState, syncSlider, thumbValues } from './slider-settings.ts'

const partState = (state: SliderState) => ({
  value: state.value,
  disabled: isDisabled(state),
  readOnly: state.readOnly,
  required: state.required,
  dragging: state.active !== null,
  orientation: state.orientation,
})

const stateAttrs = (state: SliderState, isDragging = state.active !== null): Attributes => ({
  'data-orientation': state.orientation,
  ...fieldStateAttrs(state),
  'data-dragging': isDragging ? '' : null,
})

const thumbProps = { index: 'number' } as const
const valueOf = (state: SliderState, index: number) => thumbValues(state.value)[index] ?? state.min
const submittedText = ({ value }: SliderState) => thumbValues(value).join('/')

function spokenText(state: SliderState, value: number): string {
  const { format, step } = state
  return formatNumber(value, localeOf(state), typeof format === 'function' ? format : formatForStep(format, step))
}

const HIDDEN_RANGE =
  'position:absolute;inset:0;width:100%;height:100%;margin:0;padding:0;border:0;opacity:0;overflow:hidden;clip-path:inset(50%);white-space:nowrap'

/** Picks one or several numbers on a track. */
export const slider = defineComponent({
  name: 'slider',
  options: sliderOptions,
  state: initialSlider,
  sync: syncSlider,
  api: context => createSliderApi(context),
  slots: define => ({
    root: define({
      role: 'group',
      state: partState,
      attrs: (state, { id }) => ({
        // The first thumb has the id that a field's label looks for.
        id: state.thumbInputId && thumbValues(state.value).length > 1 ? `${id}-group` : null,
        ...stateAttrs(state),
      }),
      bind: (element, { store }) => readLocale(element, pageLocale => store.set({ pageLocale })),
    }),
    control: define({
      state: partState,
      attrs: state => ({ ...stateAttrs(state), style: 'touch-action:none' }),
      on: { pointerdown: (event, { el, api }) => el && api.internal.press(event, el) },
    }),
    track: define({
      state: partState,
      attrs: state => ({ ...stateAttrs(state), style: 'position:relative' }),
    }),
    indicator: define({
      state: partState,
      attrs: state => ({ ...stateAttrs(state), style: indicatorStyle(state) }),
    }),
    thumb: define({
      props: { ...thumbProps, id: 'string' },
      state: (state, { props: { index = 0 } }) => {
        const thumbValue = valueOf(state, index)
        return { ...partState(state), index, thumbValue, percent: sliderPercent(thumbValue, state) }
      },
      attrs: (state, { props: { index = 0 } }) => ({
        'data-index': String(index),
        ...stateAttrs(state, state.active === index),
        style: thumbStyle(state, index, sliderPercent(valueOf(state, index), state)),
      }),
      bind: (element, { store }) => {
        if (store.get().thumbAlignment === 'edge') injectEdgeStyles(element.ownerDocument)
      },
    }),
    'thumb-input': define({
      props: { ...thumbProps, id: 'string' },
      role: 'slider',
      focus: 'native',
      keys: ['ArrowUp', 'ArrowDown', 'ArrowLeft', 'ArrowRight', 'PageUp', 'PageDown', 'Home', 'End'],
      attrs: (state, { id, props: { index = 0 } }) => ({
        type: 'range',
        id: (index === 0 && state.thumbInputId) || `${id}-thumb-${index}`,
        step: String(state.step),
        'aria-valuetext': spokenText(state, valueOf(state, index)),
        'aria-orientation': state.orientation,
        disabled: isDisabled(state) ? '' : null,
        'aria-readonly': state.readOnly ? 'true' : null,
        'data-disabled': isDisabled(state) ? '' : null,
        'data-readonly': state.readOnly ? '' : null,
        style: HIDDEN_RANGE,
      }),
      on: {
        keydown: (event, { el, api, props: { index = 0 } }) => el && api.internal.keydown(index, event, el),
        keyup: (event, { api }) => api.internal.commitKeys(event),
        focusout: (event, { api }) => api.internal.commitKeys(event),
      },
      bind: (element, { api, store, props: { index = 0 } }) => {
        if (!(element instanceof HTMLInputElement)) return undefined
        // The browser's own steps go no further than the thumb can.
        const write = () => {
          const state = store.get()
          const { lower, upper } = thumbBounds(thumbValues(state.value), index, state)
          const shown = { min: String(lower), max: String(upper), value: String(valueOf(state, index)) }
          for (const name of ['min', 'max', 'value'] as const) {
            if (element[name] !== shown[name]) element[name] = shown[name]
          }
        }
        const onInput = (event: Event) => {
          api.internal.adjust(index, element.valueAsNumber, event)
          write()
        }
        write()
        element.addEventListener('input', onInput)
        const unsubscribe = store.subscribe(write)
        return () => {
          element.removeEventListener('input', onInput)
          unsubscribe()
        }
      },
    }),
    input: define({
      attrs: state => ({
        type: 'hidden',
        name: state.name,
        value: submittedText(state),
        form: state.form,
        disabled: state.disabled ? '' : null,
      }),
      bind: (element, { api, store }) =>
        element instanceof HTMLInputElement
          ? bridgeNativeInput(element, {
              value: () => submittedText(store.get()),
              subscribe: listener => store.subscribe(listener),
              focus: api.focus,
              reset: api.internal.reset,
              disabled: formDisabled => store.set({ formDisabled }),
            })
          : undefined,
    }),
  }),
  agent: { actions: ['setValue'] },
  controlled: ['value'],
  commits: ['value'],
})
