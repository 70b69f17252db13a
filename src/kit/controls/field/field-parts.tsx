import { type ComponentProps, createContext, useContext, useMemo } from 'react'
import type { OptionsOf, PartStateOf } from '#kit/core/declaring/define-component.ts'
import { useHandle } from '#kit/core/parts/part-scope.ts'
import { bindParts, type ElementProps } from '#kit/core/react/bind-parts.ts'
import { renderElement } from '#kit/core/react/render-element.ts'
import { useRenderedPart } from '#kit/core/react/use-rendered-part.ts'
import { useComponent } from '#kit/core/react/use-component.ts'
import { field } from './field.ts'
import { parseMatch } from './field-errors.ts'
import { fieldset } from './fieldset.ts'
import { FieldContext } from './use-field-control.tsx'

const fieldParts = bindParts(field, { label: 'label', description: 'p', error: 'div' })
const setParts = bindParts(fieldset, { legend: 'legend', description: 'p' })

type RootProps = OptionsOf<typeof field> & ElementProps<'div', 'name' | 'disabled', PartStateOf<typeof field, 'root'>>

/** Ties the one control inside it to the labels, descriptions and errors beside it. */
export function FieldRoot({ name, disabled = false, invalid, ...props }: RootProps) {
  const handle = useComponent(field, { name, disabled, invalid })
  const context = useMemo(() => ({ handle, name, disabled }), [handle, name, disabled])
  return (
    <FieldContext value={context}>
      <DescribedContext value="field">{useRenderedPart(handle, 'root', {}, props)}</DescribedContext>
    </FieldContext>
  )
}

/** Outside a field these parts are plain elements. */
const OUTSIDE = { disabled: false, required: false, focused: false, invalid: false, valid: false, message: '' }

export function FieldLabel(props: ComponentProps<typeof fieldParts.Label>) {
  if (useHandle(field)) return <fieldParts.Label {...props} />
  const { render, ...rest } = props
  return renderElement('label', { ...rest, 'data-slot': 'field-label' }, render, OUTSIDE)
}

/** What describes the parts inside it: the nearest of both. */
const DescribedContext = createContext<'field' | 'fieldset' | null>(null)

export function FieldDescription(props: ComponentProps<typeof setParts.Description>) {
  const described = useContext(DescribedContext)
  if (described === 'field') return <fieldParts.Description {...props} />
  if (described === 'fieldset') return <setParts.Description {...props} />
  const { render, ...rest } = props
  return renderElement('p', { ...rest, 'data-slot': 'field-description' }, render, OUTSIDE)
}

type ErrorProps = ComponentProps<typeof fieldParts.Error>

/** Shows what is wrong with the field's value: in the browser's words, unless it has children. */
export function FieldError({ children = ({ message }) => message, ...props }: ErrorProps) {
  if (useHandle(field)) return <fieldParts.Error {...props}>{children}</fieldParts.Error>
  const { match, render, ...rest } = props
  if (parseMatch(match) !== true) return null
  return renderElement('div', { ...rest, children, 'data-slot': 'field-error' }, render, OUTSIDE)
}

type SetProps = OptionsOf<typeof fieldset> & ElementProps<'fieldset', 'disabled', PartStateOf<typeof fieldset, 'set'>>

export function FieldSet({ disabled, ...props }: SetProps) {
  const handle = useComponent(fieldset, { disabled })
  return <DescribedContext value="fieldset">{useRenderedPart(handle, 'set', {}, props, 'fieldset')}</DescribedContext>
}
export const FieldLegend = setParts.Legend
