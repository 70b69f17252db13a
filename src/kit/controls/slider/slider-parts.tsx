import { createContext, type ReactNode, useContext } from 'react'
import type { PartStateOf } from '#kit/core/declaring/define-component.ts'
import { bindParts, type ElementProps } from '#kit/core/react/bind-parts.ts'
import type { StatefulProps } from '#kit/core/react/render-element.ts'
import { useRenderedPart } from '#kit/core/react/use-rendered-part.ts'
import type { ComponentProps } from 'react'
import {
  type EnclosingField,
  FieldContext,
  fieldControlId,
  fieldControlRender,
  useFieldControl,
} from '../field/use-field-control.tsx'
import { slider } from './slider.ts'

const parts = bindParts(slider, { root: 'div', control: 'div', track: 'div', indicator: 'div', input: 'input' })

/** The field whose control the only thumb is. */
const ThumbField = createContext<EnclosingField | null>(null)

export type SliderRootProps = ComponentProps<typeof parts.Root>

/** Holds the value that its thumbs pick. */
export function SliderRoot({ children, ...props }: SliderRootProps) {
  const field = useContext(FieldContext)
  const control = useFieldControl(field)
  const isRange = Array.isArray(props.value ?? props.defaultValue)
  return (
    <ThumbField value={isRange ? null : field}>
      <parts.Root
        {...props}
        name={props.name ?? control?.name}
        disabled={props.disabled || control?.disabled}
        thumbInputId={props.thumbInputId ?? fieldControlId(field) ?? undefined}
        render={isRange ? fieldControlRender(control, 'div', props.render) : props.render}
      >
        {typeof children === 'function' ? state => withInput(children(state)) : withInput(children)}
      </parts.Root>
    </ThumbField>
  )
}

const withInput = (children: ReactNode) => (
  <>
    {children}
    <parts.Input />
  </>
)

export const SliderControl = parts.Control
export const SliderTrack = parts.Track
export const SliderIndicator = parts.Indicator

type Name = 'aria-label' | 'aria-labelledby' | 'aria-describedby'
type ThumbState = PartStateOf<typeof slider, 'thumb'>
export type SliderThumbProps = ElementProps<'div', 'index', ThumbState> & {
  /** Counts from the lower end. */
  readonly index?: number
}

/** One thumb, with the native range input that the keyboard and assistive technology use. */
export function SliderThumb({
  index = 0,
  children,
  'aria-label': label,
  'aria-labelledby': labelledBy,
  'aria-describedby': describedBy,
  ...props
}: SliderThumbProps) {
  const names = { 'aria-label': label, 'aria-labelledby': labelledBy, 'aria-describedby': describedBy }
  const withRange = (content: ReactNode) => (
    <>
      {content}
      <ThumbInput index={index} {...names} />
    </>
  )
  const inside: StatefulProps<ThumbState>['children'] =
    typeof children === 'function' ? state => withRange(children(state)) : withRange(children)
  return useRenderedPart(slider, 'thumb', { id: String(index), index }, { ...props, children: inside })
}

function ThumbInput({ index, ...names }: { readonly index: number } & Pick<SliderThumbProps, Name>) {
  const control = useFieldControl(useContext(ThumbField))
  const element = { ...names, render: fieldControlRender(control, 'input', undefined) }
  return useRenderedPart(slider, 'thumb-input', { id: String(index), index }, element, 'input')
}
