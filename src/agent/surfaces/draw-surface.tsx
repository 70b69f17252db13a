import { Fragment, type ReactNode } from 'react'
import { isRecord } from '#core/json-schema.ts'
import { Skeleton } from '#design/indicators/skeleton.tsx'
import { Empty, MwEmptyDescription, MwEmptyHeader, MwEmptyTitle } from '#design/notices/empty.tsx'
import { absolutePointer, pathOf, resolveBindings, textOf } from './bindings.ts'
import { ComponentStateFrame } from './component-state-frame.tsx'
import { valueAtPointer } from './data-pointer.ts'
import { partRenderers } from './parts/part-renderers.ts'
import type { ActionToSend, SurfaceContext } from './surface-context.ts'
import type { A2uiAction, PrivateAction, SurfaceHost } from './surface-host.ts'
import type { SurfaceComponent } from './surface-messages.ts'
import type { SurfaceState } from './surface-state.ts'

// More than any surface needs. A few components that list each other twice would make millions.
const MOST_COMPONENTS = 2000
const MOST_ROWS = 20_000
const DEEPEST = 100

type Drawing = {
  readonly surface: SurfaceState
  readonly data: unknown
  /** The data without what was typed into private fields. */
  readonly shareable: unknown
  readonly host: SurfaceHost
  readonly edit: SurfaceContext['edit']
}

export function drawSurface({ surface, data, shareable, host, edit }: Drawing): ReactNode {
  const { id, components } = surface
  const { onAction, isShared, privateActions, renderGraph, componentStates = {}, onRetryComponent } = host

  let drawn = 0
  let rowsRead = 0

  const resolve = (value: unknown, base: string) => {
    const resolved = resolveBindings(value, base, data)
    if (Array.isArray(resolved)) rowsRead += resolved.length
    return resolved
  }
  const string = (value: unknown, base: string) => textOf(resolve(value, base))
  const rows = (value: unknown, base: string) => {
    const resolved = resolve(value, base)
    return Array.isArray(resolved) ? (resolved as readonly unknown[]) : []
  }
  const send = ({ component, name, context }: ActionToSend, privateAction?: PrivateAction) => {
    const action = { name, surfaceId: id, sourceComponentId: component.id, timestamp: new Date().toISOString() }
    const from = (read: unknown): A2uiAction => ({
      version: '1.0',
      action: { ...action, context: contextOf(context(read)) },
    })
    if (!privateAction) return onAction?.(from(isShared ? shareable : data))
    const { path } = privateAction
    return privateAction.onAction?.(from(data), path === undefined ? undefined : valueAtPointer(data, path))
  }

  /** The components that are being drawn around the current one, each with its place in the data. */
  const around = new Set<string>()

  const draw = (componentId: string, base: string, size?: 'small'): ReactNode => {
    const component = components.get(componentId)
    const key = `${base} ${componentId}`
    drawn += 1
    if (drawn > MOST_COMPONENTS) return null
    const isTooMuch = drawn === MOST_COMPONENTS || rowsRead > MOST_ROWS || around.size === DEEPEST
    if (!component || around.has(key) || isTooMuch) return <Skeleton />
    if (Object.hasOwn(component, 'visible') && resolve(component.visible, base) !== true) return null
    around.add(key)
    const part = emptyPart(component, base) ?? renderers[component.component](component, base, size)
    around.delete(key)
    const state = Object.hasOwn(componentStates, componentId) ? componentStates[componentId] : undefined
    if (!state) return part
    return (
      <ComponentStateFrame
        state={state}
        label={labelOf(component, base)}
        part={component.component}
        columns={rows(component.columns, base)}
        onRetry={onRetryComponent && (() => onRetryComponent(componentId))}
      >
        {part}
      </ComponentStateFrame>
    )
  }

  const list = (children: unknown, base: string, size?: 'small'): ReactNode => {
    if (Array.isArray(children)) {
      const seen = new Set<string>()
      return children.map((child, index) => {
        const childId = String(child)
        const key = seen.has(childId) ? `${childId} ${index}` : childId
        seen.add(childId)
        return <Fragment key={key}>{draw(childId, base, size)}</Fragment>
      })
    }
    if (!isRecord(children) || typeof children.path !== 'string') return null
    const path = absolutePointer(children.path, base)
    const elements = valueAtPointer(data, path)
    if (!Array.isArray(elements)) return null
    const childId = String(children.componentId)
    return Array.from(elements, (_, index) => (
      <Fragment key={index}>{draw(childId, `${path === '/' ? '' : path}/${index}`, size)}</Fragment>
    ))
  }

  const labelOf = (component: SurfaceComponent, base: string) =>
    (Object.hasOwn(componentStates, component.id) ? componentStates[component.id]?.label : undefined) ??
    string(component.label ?? component.caption, base) ??
    component.component

  /** What stands in the place of a part that has nothing to show. */
  const emptyPart = (component: SurfaceComponent, base: string): ReactNode => {
    const collection = COLLECTIONS.get(component.component)
    const value = collection && resolve(component[collection.property], base)
    if (!Array.isArray(value) || value.length > 0) return undefined
    return (
      <Empty>
        <MwEmptyHeader>
          <MwEmptyTitle>{collection?.title}</MwEmptyTitle>
          <MwEmptyDescription>{`${labelOf(component, base)} has no results for this selection.`}</MwEmptyDescription>
        </MwEmptyHeader>
      </Empty>
    )
  }

  const renderers = partRenderers({
    id,
    data,
    onAction,
    privateActions,
    renderGraph,
    edit,
    pathOf,
    resolve,
    string,
    rows,
    list,
    send,
  })
  return draw('root', '')
}

const contextOf = (context: unknown) => (isRecord(context) ? context : {})

const COLLECTIONS: ReadonlyMap<string, { readonly property: string; readonly title: string }> = new Map([
  ['Table', { property: 'rows', title: 'No rows' }],
  ['Chart', { property: 'data', title: 'No chart data' }],
  ['List', { property: 'items', title: 'No items' }],
  ['StatusList', { property: 'items', title: 'No items' }],
  ['LogView', { property: 'lines', title: 'No log entries' }],
])
