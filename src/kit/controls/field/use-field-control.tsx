import {
  cloneElement,
  createContext,
  type ElementType,
  isValidElement,
  type ReactNode,
  useCallback,
  useSyncExternalStore,
} from 'react'
import type { AnyProps } from '#kit/core/react/merge-props.ts'
import { renderElement, type StatefulProps } from '#kit/core/react/render-element.ts'
import { fieldControlAttrs, type FieldState, isMadeByKit } from './field-control-attributes.ts'

/** The field around a control, with what the page gave it. */
export type EnclosingField = {
  readonly handle: {
    readonly state: FieldState
    readonly instance: { readonly id: string; get(): object; subscribe(listener: () => void): () => void }
  }
  readonly name: string | undefined
  readonly disabled: boolean
}
export const FieldContext = createContext<EnclosingField | null>(null)

export type FieldControl = {
  readonly name: string | undefined
  readonly disabled: boolean
  /** The control's element properties, joined with what ties it to the field. */
  readonly props: (elementProps: AnyProps) => AnyProps
}

/** Joins a control to the field around it. A control whose id isn't among its element's properties gives it here. */
export function useFieldControl(field: EnclosingField | null, control?: { readonly id?: string }): FieldControl | null {
  const instance = field?.handle.instance
  const subscribe = useCallback((listener: () => void) => instance?.subscribe(listener) ?? (() => {}), [instance])
  useSyncExternalStore(subscribe, () => instance?.get())
  if (!field || !instance) return null
  const { name, disabled, handle } = field
  return { name, disabled, props: props => controlProps(instance.id, handle.state, props, control ?? props) }
}

/** The id that a field's label expects of a control without one of its own. */
export const fieldControlId = (field: EnclosingField | null) => field && `${field.handle.instance.id}-control`

type Replacement<State extends object> = StatefulProps<State>['render']

/**
 * What a control passes as `render`, so that its element carries the field's attributes; `after` becomes the element's
 * next sibling.
 */
export function fieldControlRender<State extends object>(
  control: FieldControl | null,
  tag: ElementType,
  render: Replacement<State>,
  after?: ReactNode,
): Replacement<State> {
  if (!control && !after) return render
  return (props, state) => {
    const { own, replacement } = control ? takeDescription(props, render) : { own: props, replacement: render }
    const element = renderElement(tag, control ? control.props(own) : own, replacement, state)
    if (!after) return element
    return (
      <>
        {element}
        {after}
      </>
    )
  }
}

/** The field joins a description with its own, so it must find it among the control's properties. */
function takeDescription(props: AnyProps, render: unknown) {
  const describedBy = isValidElement<AnyProps>(render) ? render.props['aria-describedby'] : undefined
  if (!describedBy || !isValidElement<AnyProps>(render)) return { own: props, replacement: render }
  return {
    own: { ...props, 'aria-describedby': describedBy },
    replacement: cloneElement(render, { 'aria-describedby': undefined }),
  }
}

function controlProps(fieldId: string, state: FieldState, props: AnyProps, { id }: AnyProps): AnyProps {
  const { disabled, ...attributes } = fieldControlAttrs(fieldId, state, {
    id: textOf(id),
    describedBy: textOf(props['aria-describedby']),
  })
  const labelledBy = textOf(props['aria-labelledby'])
  const joined: Record<string, unknown> = { ...props }
  for (const [name, value] of Object.entries(attributes)) if (typeof value === 'string') joined[name] = value
  if (labelledBy && !isMadeByKit(labelledBy)) joined['aria-labelledby'] = labelledBy
  else if (props['aria-label']) joined['aria-labelledby'] = undefined // it would win
  // React takes the empty text for false.
  if (typeof disabled === 'string') joined.disabled = true
  return joined
}

const textOf = (value: unknown) => (typeof value === 'string' ? value : undefined)
