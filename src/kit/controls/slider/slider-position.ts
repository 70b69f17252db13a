import { clamp, roundTo } from '#kit/behaviours/numbers/step-grid.ts'
import { isRtl } from '#kit/core/input/page.ts'
import { injectStyles } from '#kit/core/parts/inject-styles.ts'
import { type SliderSettings, type SliderState, thumbValues } from './slider-settings.ts'

const DECIMALS = 4

/** How far along the track a value is. */
export const sliderPercent = (value: number, { min, max }: Pick<SliderSettings, 'min' | 'max'>): number =>
  max <= min ? 0 : roundTo(((clamp(value, min, max) - min) / (max - min)) * 100, DECIMALS)

export function thumbStyle({ orientation, thumbAlignment, active, last }: SliderState, index: number, percent: number) {
  const isAtEdge = thumbAlignment === 'edge'
  const layer = index === active ? ';z-index:2' : index === last ? ';z-index:1' : ''
  const style = `position:absolute;--slider-thumb-position:${percent}%${layer}`
  if (orientation === 'vertical') {
    return `${style};bottom:${percent}%;left:50%;translate:-50% ${isAtEdge ? percent : 50}%`
  }
  if (isAtEdge) {
    return `${style};inset-inline-start:${percent}%;top:50%;translate:calc(${percent}% * var(--slider-thumb-sign, -1)) -50%`
  }
  const inset = `inset-inline:${roundTo(percent - 50, DECIMALS)}% ${roundTo(50 - percent, DECIMALS)}%`
  return `${style};${inset};margin-inline:auto;justify-self:center;top:50%;translate:0 -50%`
}

/** A thumb at the edge moves back by its own width, which in right-to-left text is the other way. */
export const injectEdgeStyles = (document: Document) =>
  injectStyles(
    document,
    'ui-sdk-slider',
    '@layer ui-sdk { :where([data-slot="slider-thumb"]):dir(rtl) { --slider-thumb-sign: 1 } }',
  )

/** The filled part: from the start, or between the outermost thumbs. */
export function indicatorStyle(state: SliderState): string {
  const percents = thumbValues(state.value).map(value => sliderPercent(value, state))
  const start = percents.length > 1 ? (percents[0] ?? 0) : 0
  const size = roundTo((percents.at(-1) ?? 0) - start, DECIMALS)
  const place =
    state.orientation === 'vertical'
      ? `bottom:${start}%;height:${size}%;left:0;right:0`
      : `inset-inline-start:${start}%;width:${size}%;top:0;bottom:0`
  return `position:absolute;--slider-indicator-start:${start}%;--slider-indicator-size:${size}%;${place}`
}

type Point = { readonly x: number; readonly y: number }

/** The value at a point of the page; the thumb tells how much of the track its middle never reaches. */
export function pointerValue({ x, y }: Point, track: Element, thumb: Element | null, settings: SliderSettings): number {
  const { min, max, orientation, thumbAlignment } = settings
  const isVertical = orientation === 'vertical'
  const rect = track.getBoundingClientRect()
  const thumbRect = thumbAlignment === 'edge' ? thumb?.getBoundingClientRect() : undefined
  const inset = (isVertical ? thumbRect?.height : thumbRect?.width) ?? 0
  const length = (isVertical ? rect.height : rect.width) - inset
  if (length <= 0) return min
  const way = isVertical ? rect.bottom - y : isRtl(track) ? rect.right - x : x - rect.left
  return min + clamp((way - inset / 2) / length, 0, 1) * (max - min)
}
