import { createCommittedValue } from '#kit/behaviours/committed-value.ts'
import { createDragTracker } from '#kit/behaviours/drag-tracker.ts'
import { keyStep } from '#kit/behaviours/numbers/key-step.ts'
import { applyKeyStep } from '#kit/behaviours/numbers/step-grid.ts'
import { isDisabled, isLocked } from '#kit/collections/list-parts/field-state.ts'
import type { ComponentContext } from '#kit/core/declaring/declaration.ts'
import { deriveFromOptions } from '#kit/core/declaring/derive.ts'
import { focusByKit } from '#kit/core/input/modality.ts'
import { isRtl } from '#kit/core/input/page.ts'
import type { ChangeCause } from '#kit/core/state/change-source.ts'
import type { ChangeRequest } from '#kit/core/state/change.ts'
import { moveThumb, nearestStack, type Stack, stackAt, thumbBounds, thumbFor } from './move-thumb.ts'
import { pointerValue } from './slider-position.ts'
import { clampValue, type sliderOptions, type SliderState, type SliderValue, thumbValues } from './slider-settings.ts'

type Context = ComponentContext<typeof sliderOptions, SliderState>

export function createSliderApi(context: Context) {
  const { store } = context
  const value = createCommittedValue<SliderValue>(context, {
    field: () => context.element('input'),
    // Neither what code does, nor a step of assistive technology, which tells of itself.
    tells: ({ reason, thumb }) => thumb !== undefined && reason !== 'accessibility-adjust',
  })
  deriveFromOptions(context, ['value'], (settings, state, options) => {
    const { min = state.min, max = state.max } = settings
    return options.value === undefined && min <= max ? { value: clampValue(state.value, { min, max }) } : undefined
  })

  const change = (values: readonly number[], request: ChangeRequest): boolean => {
    const isList = typeof store.get().value !== 'number'
    return value.change(isList ? values : (values[0] ?? 0), request)
  }
  const move = (thumb: number, target: number, request: ChangeRequest) => {
    const state = store.get()
    const values = thumbValues(state.value)
    const moved = moveThumb(values, thumb, target, state)
    if (moved !== values && change(moved, { ...request, thumb })) store.set({ last: thumb })
  }
  const input = (thumb: number) => context.element('thumb-input', String(thumb))

  return {
    getValue: () => store.get().value,
    /** False when it is disabled or read-only, or the page refuses. */
    setValue: (next: SliderValue, { reason = 'imperative', event }: ChangeCause = {}): boolean => {
      const state = store.get()
      if (isLocked(state)) return false
      const given = thumbValues(clampValue(next, state))
      const values = given.reduce((moved, one, thumb) => moveThumb(moved, thumb, one, state), given)
      return change(values, { reason, event })
    },
    focus: (thumb = 0) => input(thumb)?.focus(),
    internal: {
      press: createSliderDrag(context, { move, input, commit: value.commit }),
      /** Takes what assistive technology did to a thumb's input. */
      adjust: (thumb: number, target: number, event: Event) => {
        if (isLocked(store.get())) return
        move(thumb, target, { reason: 'accessibility-adjust', event })
        value.commit(event)
      },
      keydown: (thumb: number, event: KeyboardEvent, element: Element) => {
        const state = store.get()
        if (isDisabled(state) || event.altKey || event.ctrlKey || event.metaKey) return
        const step = keyStep(event, { orientation: state.orientation, dir: isRtl(element) ? 'rtl' : 'ltr' })
        if (!step) return
        event.preventDefault()
        if (state.readOnly) return
        const values = thumbValues(state.value)
        const { lower, upper } = thumbBounds(values, thumb, state)
        const isBound = 'bound' in step
        const target = isBound
          ? step.bound === 'min'
            ? lower
            : upper
          : applyKeyStep(values[thumb] ?? state.min, step, state)
        move(thumb, target, { reason: 'step-key', event })
      },
      /** A key that is held moves often and commits once. */
      commitKeys: (event: Event) => value.commitIf('step-key', event),
      reset: () => {
        const { value: given, defaultValue } = context.options()
        if (given !== undefined && defaultValue === undefined) return
        value.drop()
        value.change(store.get().initial, { reason: 'reset' })
      },
    },
  }
}

type Moves = {
  readonly move: (thumb: number, target: number, request: ChangeRequest) => void
  readonly input: (thumb: number) => HTMLElement | undefined
  readonly commit: (event: Event) => void
}

/** Lets the pointer drag a thumb, or first bring one to where the track is pressed. */
function createSliderDrag(context: Context, { move, input, commit }: Moves) {
  const { store } = context
  const tracker = createDragTracker(callback => context.onDestroy(callback))
  store.subscribe(() => {
    const state = store.get()
    if (state.active !== null && isLocked(state)) tracker.cancel()
  })

  return (down: PointerEvent, control: HTMLElement) => {
    const state = store.get()
    if (!tracker.accepts(down) || isLocked(state)) return
    down.preventDefault()
    const pressed = down.target instanceof Element ? down.target.closest('[data-slot="slider-thumb"]') : null
    const track = context.element('track') ?? control
    const thumb = pressed ?? context.element('thumb') ?? null
    const valueAt = (x: number, y: number) => pointerValue({ x, y }, track, thumb, store.get())
    const point = valueAt(down.clientX, down.clientY)

    const values = thumbValues(state.value)
    const grabbed = pressed && values[Number(pressed.getAttribute('data-index'))]
    const stack: Stack = typeof grabbed === 'number' ? stackAt(values, grabbed) : nearestStack(values, point)
    /** A thumb that is pressed beside its middle must not jump there. */
    const offset = pressed ? point - stack.value : 0
    let chosen = thumbFor(stack, point - offset)

    const take = (index: number) => {
      store.set({ active: index })
      const element = input(index)
      if (element) focusByKit(element)
    }
    take(chosen ?? stack.first)
    if (!pressed && chosen !== undefined) move(chosen, point, { reason: 'track-press', event: down })

    tracker.start(control, down, {
      onMove: ({ x, y, event }) => {
        const target = valueAt(x, y) - offset
        if (chosen === undefined) {
          chosen = thumbFor(stack, target)
          if (chosen === undefined) return
          take(chosen)
        }
        move(chosen, target, { reason: 'drag', event })
      },
      onEnd: event => {
        store.set({ active: null })
        commit(event)
      },
    })
  }
}
