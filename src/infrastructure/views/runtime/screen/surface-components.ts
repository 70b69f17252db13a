import { isRecord } from '#core/json-schema.ts'
import { actionOf, boundField, eventNameOf, valueProperty } from '../../format/component-bindings.ts'
import type { ViewComponent } from '../../format/view-components.ts'
import type { ViewDefinition } from '../../format/view-definition.ts'
import { looksSecret } from '../looks-secret.ts'

/** What a surface is made of. Until an edited item is loaded, its fields and the actions on it are missing. */
export function surfaceComponents(view: ViewDefinition, isReady: boolean): readonly ViewComponent[] {
  const components = view.components.map(component =>
    component.component === 'Input' && looksSecret(component) ? { ...component, secret: true } : component,
  )
  if (!view.formSource || isReady) return components
  const left = components.flatMap(component => withoutEditing(component, view) ?? [])
  const shown = new Set(left.map(({ id }) => id))
  const known = new Set(components.map(({ id }) => id))
  return left.map(component =>
    Array.isArray(component.children)
      ? { ...component, children: component.children.filter(id => shown.has(id) || !known.has(id)) }
      : component,
  )
}

function withoutEditing(component: ViewComponent, view: ViewDefinition): ViewComponent | undefined {
  if (isMappedField(component, view)) return undefined
  if (!isChanging(component, view)) return component
  if (component.component !== 'Table' || !isRecord(component.rowAction)) return undefined
  const { rowAction: _, ...table } = component
  return table as ViewComponent
}

function isMappedField(component: ViewComponent, { formSource }: ViewDefinition): boolean {
  const property = valueProperty(component)
  const field = property === undefined ? undefined : boundField(component[property])
  return field !== undefined && Object.hasOwn(formSource?.fields ?? {}, field)
}

function isChanging(component: ViewComponent, { actions }: ViewDefinition): boolean {
  const name = eventNameOf(actionOf(component))
  const named = actions.find(({ id }) => id === name)
  return named !== undefined && Boolean(named.action ?? named.capability ?? named.client)
}
