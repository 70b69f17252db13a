import { readLocale } from '#kit/behaviours/locale.ts'
import { fieldStateAttrs, isDisabled } from '#kit/collections/list-parts/field-state.ts'
import { type DefineSlot, kind } from '#kit/core/declaring/declaration.ts'
import { defineComponent } from '#kit/core/declaring/define-component.ts'
import { bridgeNativeInput } from '#kit/core/input/form-bridges.ts'
import { liveAttrs } from '#kit/core/parts/live-attributes.ts'
import { isAndroid, isIOS } from '#kit/core/input/page.ts'
import type { Attributes } from '#kit/core/parts/part.ts'
import { createNumberInputApi, type NumberInputApi } from './number-input-api.ts'
import {
  canStep,
  type Direction,
  initialState,
  isAtBound,
  numberInputMode,
  numberInputOptions,
  type NumberInputState,
  stateOfOptions,
} from './number-input-state.ts'

/** A text field for one number, which can also be stepped. */
export const numberInput = defineComponent({
  name: 'number-input',
  options: numberInputOptions,
  state: initialState,
  sync: stateOfOptions,
  live: ['cursor'],
  api: createNumberInputApi,
  slots: define => ({
    root: define({
      state: partState,
      attrs: commonAttrs,
      bind: (element, { store }) => readLocale(element, pageLocale => store.set({ pageLocale })),
    }),
    group: define({ role: 'group', state: partState, attrs: commonAttrs }),
    control: define({
      focus: 'native',
      keys: ['ArrowUp', 'ArrowDown', 'PageUp', 'PageDown', 'Home', 'End', 'Enter'],
      state: partState,
      attrs: (state, { id }) => ({
        type: 'text',
        id: controlIdOf(state, id),
        value: state.text,
        inputmode: numberInputMode(state),
        autocomplete: 'off',
        autocorrect: 'off',
        spellcheck: 'false',
        required: state.required ? '' : null,
        disabled: state.disabled ? '' : null,
        readonly: state.readOnly ? '' : null,
        ...commonAttrs(state),
      }),
      on: {
        input: (event, { el, api }) => isField(el) && api.internal.typing.typed(el.value, event),
        beforeinput: (event, { el, api }) => isField(el) && api.internal.typing.beforeInput(event, el),
        keydown: (event, { api }) => api.internal.stepping.onKeyDown(event),
        keyup: (event, { api }) => api.internal.stepping.onKeyUp(event),
        focusout: (event, { api }) => api.internal.typing.commitText(event),
        wheel: (event, { el, api }) => el && api.internal.stepping.onWheel(event, el),
      },
      bind: (element, { api, store }) => {
        store.set({ platform: isIOS() ? 'ios' : isAndroid() ? 'android' : 'other' })
        if (isField(element)) api.internal.typing.bind(element)
      },
    }),
    increment: stepButton(define, 1),
    decrement: stepButton(define, -1),
    'scrub-area': define({
      props: { orientation: kind<'horizontal' | 'vertical'>('string'), pixelsPerStep: 'number' },
      state: partState,
      attrs: (state, { props }) => ({
        ...commonAttrs(state),
        'data-orientation': props.orientation ?? 'horizontal',
        style: 'touch-action:none;user-select:none',
      }),
      on: { pointerdown: (event, { el, api, props }) => el && api.internal.scrub(el, event, props) },
    }),
    'scrub-area-cursor': define({
      present: state => state.scrubbing,
      attrs: () => ({ style: 'position:fixed;top:0;left:0;pointer-events:none' }),
      live: liveAttrs(({ cursor }: NumberInputState) => ({
        style: cursor ? `translate:${cursor.x}px ${cursor.y}px` : 'visibility:hidden',
      })),
    }),
    'hidden-input': define({
      attrs: state => ({
        type: 'hidden',
        name: state.name,
        value: submittedText(state),
        form: state.form,
        disabled: isDisabled(state) ? '' : null,
      }),
      bind: (element, { api, store }) =>
        isField(element)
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
  agent: { actions: ['setValue', 'increment', 'decrement'] },
  controlled: ['value'],
  commits: ['value'],
})

function stepButton(define: DefineSlot<NumberInputState, NumberInputApi>, way: Direction) {
  return define({
    props: { disabled: 'boolean' },
    state: (state, { props }) => ({
      ...partState(state),
      disabled: isButtonDisabled(state, way, props.disabled),
      atBound: isAtBound(state, way),
    }),
    attrs: (state, { id, props }) => {
      const isInert = props.disabled === true || !canStep(state, way)
      return {
        ...commonAttrs(state),
        type: 'button',
        tabindex: '-1',
        'aria-controls': controlIdOf(state, id),
        disabled: isButtonDisabled(state, way, props.disabled) ? '' : null,
        'aria-disabled': isInert ? 'true' : null,
        'data-disabled': isInert ? '' : null,
        'data-at-bound': isAtBound(state, way) ? '' : null,
        style: 'touch-action:manipulation;user-select:none',
      }
    },
    on: {
      click: (event, { api, props }) => {
        if (!props.disabled) api.internal.stepping.onClick(way, event)
      },
    },
    // Browsers tell of pointers on disabled buttons too.
    bind: (element, part) => part.api.internal.stepping.bindButton(element, way, () => part.props.disabled === true),
  })
}

/** A read-only input keeps its buttons in sight. */
function isButtonDisabled(state: NumberInputState, way: Direction, isOff = false) {
  return isOff || (!canStep(state, way) && !state.readOnly)
}

function partState(state: NumberInputState) {
  const { value, readOnly, required, scrubbing } = state
  return { value, disabled: isDisabled(state), readOnly, required, scrubbing }
}

function commonAttrs(state: NumberInputState): Attributes {
  return { ...fieldStateAttrs(state), 'data-scrubbing': state.scrubbing ? '' : null }
}

const controlIdOf = ({ controlId }: NumberInputState, id: string) => controlId ?? `${id}-control`
const submittedText = ({ value }: NumberInputState) => (value === null ? '' : String(value))
const isField = (element: HTMLElement | undefined) => element instanceof HTMLInputElement
