import type { CSSProperties, SyntheticEvent } from 'react'
import { combineRefs, type AnyRef } from './combine-refs.ts'
import { frameworkEventProps } from './framework-events.ts'
import { type AnyProps, chainHandlers, isHandler, mergeClassNames, mergeStyles } from './merge-props.ts'
import { userOwnedAttributes } from '../parts/part-attributes.ts'
import { handlePartEvent } from '../parts/part-handlers.ts'
import { pagePart } from './page-part.ts'
import type { Attributes, Part } from '../parts/part.ts'
import { parseStyle } from '../parts/style-text.ts'
import { plainClassName } from './render-element.ts'

const propertyNames: ReadonlyMap<string, string> = new Map([
  ['for', 'htmlFor'],
  ['checked', 'defaultChecked'],
  ['tabindex', 'tabIndex'],
  ['readonly', 'readOnly'],
  ['inputmode', 'inputMode'],
  ['enterkeyhint', 'enterKeyHint'],
  ['autocomplete', 'autoComplete'],
  ['autocapitalize', 'autoCapitalize'],
  ['autocorrect', 'autoCorrect'],
  ['spellcheck', 'spellCheck'],
  ['contenteditable', 'contentEditable'],
  ['maxlength', 'maxLength'],
  ['minlength', 'minLength'],
])
const booleans = new Set(['hidden', 'disabled', 'readonly', 'required', 'inert', 'checked', 'multiple'])

const NONE_TAKEN: ReadonlySet<string> = new Set()

/** The part's attributes and handlers as React properties, joined with what the page passes to the element. */
export function partProps(
  part: Part,
  attributes: Attributes,
  elementProps: AnyProps,
  ownId?: string,
  taken: ReadonlySet<string> = NONE_TAKEN,
): Record<string, unknown> {
  const props: Record<string, unknown> = { ...frameworkHandlers(part) }
  for (const name in elementProps) {
    const value = name === 'className' ? plainClassName(elementProps[name]) : elementProps[name]
    const handler = props[name]
    if (name === 'render' || taken.has(name) || (handler && !value)) continue
    props[name] = isHandler(handler) && isHandler(value) ? chainHandlers(value, handler) : value
  }
  for (const name in attributes) {
    const value = attributes[name]
    if (value === null || value === undefined) continue
    if (name === 'class') props.className = mergeClassNames(props.className, value)
    else if (name === 'style') props.style = mergeStyles(props.style, styleObject(value))
    else {
      const property = propertyNames.get(name) ?? name
      if (props[property] !== undefined && userOwnedAttributes.has(name)) continue
      props[property] = booleans.has(name) || value
    }
  }
  if (ownId !== undefined) props.id = ownId
  const { reference } = pagePart(part)
  props.ref = elementProps.ref ? combineRefs(reference, elementProps.ref as AnyRef) : reference
  return props
}

function frameworkHandlers(part: Part): AnyProps {
  const page = pagePart(part)
  if (page.handlers) return page.handlers
  const handlers: Record<string, unknown> = {}
  for (const type of part.declared.eventTypes) {
    const name = frameworkEventProps.get(type)
    if (name) handlers[name] = (event: SyntheticEvent) => handleFrameworkEvent(part, type, event)
  }
  page.handlers = handlers
  return handlers
}

function handleFrameworkEvent(part: Part, type: string, event: SyntheticEvent) {
  handlePartEvent(part, type, event.nativeEvent)
  if (event.nativeEvent.defaultPrevented && !event.defaultPrevented) event.preventDefault()
}

const MAX_STYLES = 500
const styles = new Map<string, CSSProperties>()

function styleObject(text: string): CSSProperties {
  const known = styles.get(text)
  if (known) return known
  if (styles.size >= MAX_STYLES) styles.clear()
  const style = Object.fromEntries(parseStyle(text).map(([property, value]) => [styleName(property), value]))
  styles.set(text, style)
  return style
}

const styleName = (property: string) =>
  property.startsWith('--') ? property : property.replace(/-([a-z])/g, (_, letter: string) => letter.toUpperCase())
