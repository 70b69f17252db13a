import type { ComponentInstance } from '#kit/core/declaring/component-instance.ts'
import { isDisabledElement } from '#kit/core/input/page.ts'
import { valueAt } from '#kit/core/state/store.ts'
import { functionOf } from './component-interface.ts'
import { wholeState } from './component-state.ts'
import { pressableRoot } from './page-buttons.ts'
import { partsInSlot, type ShownComponent, type ShownPart, unkeyedPart } from './shown-component.ts'
import { isCovered } from './visibility.ts'

const FIELDS = 'input, textarea, select'

/** Whether a person couldn't use the component now. */
export function isComponentDisabled(component: ShownComponent): boolean {
  const { instance, parts } = component
  const state = instance.get()
  const root = unkeyedPart(parts, 'root')?.el
  const button = pressableRoot(parts)
  const fields = parts.filter(({ el }) => el.matches(FIELDS))
  return (
    (valueAt(state, 'open') === false && !canOpen(component)) ||
    ['disabled', 'formDisabled', 'readOnly'].some(key => valueAt(state, key) === true) ||
    ['disabled', 'readOnly'].some(key => valueAt(wholeState(parts), key) === true) ||
    isCovered(component) ||
    (button !== undefined && isDisabledElement(button)) ||
    isControlLocked(instance) ||
    root?.matches(':disabled') === true ||
    (fields.length > 0 && fields.every(({ el }) => el.matches(':disabled')))
  )
}

function canOpen({ instance, parts }: ShownComponent): boolean {
  if (valueAt(instance.options, 'disabled') === true) return false
  const triggers = [...partsInSlot(parts, 'trigger'), ...partsInSlot(parts, 'context-trigger')]
  const isEveryDisabled = triggers.length > 0 && triggers.every(isDisabledPart)
  return !isEveryDisabled || parts.some(({ el }) => el.matches('input:read-write, textarea:read-write'))
}

const isDisabledPart = ({ el, props }: ShownPart): boolean => props.disabled === true || isDisabledElement(el)

/** Whether the text field or editor behind the component can't be written in. */
function isControlLocked(instance: ComponentInstance): boolean {
  const control = controlOf(instance)
  if (!(control instanceof HTMLElement)) return false
  if (['aria-readonly', 'aria-disabled'].some(name => control.getAttribute(name) === 'true')) return true
  if (control instanceof HTMLInputElement || control instanceof HTMLTextAreaElement) {
    return control.readOnly || control.matches(':disabled')
  }
  return !control.isContentEditable
}

/** Components that sleep have none. */
function controlOf(instance: ComponentInstance): unknown {
  if (instance.owner.sleep) return undefined
  const field = functionOf(instance, 'control', true)?.()
  if (field instanceof HTMLInputElement || field instanceof HTMLTextAreaElement) return field
  const editor = valueAt(instance.api, 'editor') ?? functionOf(instance, 'editor', true)?.()
  return typeof editor === 'object' && editor !== null ? valueAt(editor, 'element') : undefined
}
