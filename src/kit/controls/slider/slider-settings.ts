import { fieldOptions, syncField } from '#kit/collections/list-parts/field-state.ts'
import type { NumberFormat } from '#kit/behaviours/numbers/number-format.ts'
import { clamp } from '#kit/behaviours/numbers/step-grid.ts'
import { orientationOf } from '#kit/behaviours/roving-keys.ts'
import { kind, type OptionValues } from '#kit/core/declaring/declaration.ts'
import type { Lenient } from '#kit/core/declaring/lenient.ts'
import type { ChangeDetails, CommitDetails } from '#kit/core/state/change.ts'

/** A number, or for several thumbs a list in ascending order. */
export type SliderValue = number | readonly number[]
type OfThumb = { readonly thumb?: number }

export const sliderOptions = {
  ...fieldOptions,
  value: kind<SliderValue>('value'),
  defaultValue: kind<SliderValue>('value'),
  /** The value has the shape of the one before; `thumb` is the index of the thumb that moved. */
  onValueChange: kind<Lenient<[value: SliderValue, details: ChangeDetails<OfThumb>], void>>('callback'),
  /** Called once, when a drag or a held key ends. */
  onValueCommit: kind<Lenient<[value: SliderValue, details: CommitDetails<OfThumb>], void>>('callback'),
  min: 'number',
  max: 'number',
  step: 'number',
  largeStep: 'number',
  minStepsBetweenThumbs: 'number',
  orientation: kind<'horizontal' | 'vertical'>('string'),
  /** Whether a thumb may stand out at the ends of the track, or stays within its edges. */
  thumbAlignment: kind<'center' | 'edge'>('string'),
  format: kind<NumberFormat | ((value: number) => string)>('value'),
  locale: 'string',
  controller: 'value',
  /** The id of the first thumb's input. */
  thumbInputId: 'string',
} as const
type Options = OptionValues<typeof sliderOptions>

export type SliderSettings = ReturnType<typeof sliderSettings>
export type SliderState = SliderSettings & {
  value: SliderValue
  /** What a form reset goes back to. */
  initial: SliderValue
  formDisabled: boolean
  /** The page's language, once it is known. */
  pageLocale: string | null
  /** The thumb that is being dragged, and the one that moved last. */
  active: number | null
  last: number | null
}

/** The options, with what holds where the page doesn't say. */
export function sliderSettings(options: Options) {
  const { min = 0, max = 100, step = 1, largeStep, minStepsBetweenThumbs = 0, format, locale, thumbInputId } = options
  const realStep = step > 0 ? step : 1
  return {
    ...syncField(options),
    min,
    max,
    step: realStep,
    largeStep: largeStep ?? 10 * realStep,
    minStepsBetweenThumbs,
    orientation: orientationOf(options.orientation, 'horizontal'),
    thumbAlignment: options.thumbAlignment === 'edge' ? options.thumbAlignment : 'center',
    format,
    locale,
    thumbInputId,
  } as const
}

export function initialSlider(options: Options): SliderState {
  const settings = sliderSettings(options)
  const value = clampValue(options.value ?? options.defaultValue ?? settings.min, settings)
  const initial = options.defaultValue === undefined ? value : clampValue(options.defaultValue, settings)
  return { ...settings, value, initial, formDisabled: false, pageLocale: null, active: null, last: null }
}

export function syncSlider(options: Options): Partial<SliderState> {
  const settings = sliderSettings(options)
  const { value, defaultValue } = options
  return {
    ...settings,
    ...(value !== undefined && { value: clampValue(value, settings) }),
    ...(defaultValue !== undefined && { initial: clampValue(defaultValue, settings) }),
  }
}

type Range = Pick<SliderSettings, 'min' | 'max'>

/** Keeps the value inside the range, and a list in order. */
export function clampValue(value: SliderValue, { min, max }: Range): SliderValue {
  if (typeof value === 'number') return clamp(value, min, max)
  return value.map(one => clamp(one, min, max)).sort((a, b) => a - b)
}

export const thumbValues = (value: SliderValue): readonly number[] => (typeof value === 'number' ? [value] : value)
