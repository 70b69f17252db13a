import { type Context, createElement, type ElementType, isValidElement, type ReactNode, useContext } from 'react'
import { ComponentHandle, NOTHING_AROUND, type PartScope } from './component-handle.ts'
import type { AnyFactory } from '../declaring/define-component.ts'
import type { AnyProps } from './merge-props.ts'
import { pagePart } from './page-part.ts'
import { partProps } from './part-props.ts'
import { isSameOutput, type PartRender, watchReads } from './part-render.ts'
import { scopesOf } from '../parts/part-scope.ts'
import type { PartProps } from '../parts/part.ts'
import { needsState, renderElement } from './render-element.ts'
import { type Bound, usePart } from './use-part.ts'

const NO_PROPS = {}

/**
 * Renders one part of a component: of the given instance, or of the nearest enclosing one. Like a hook, it belongs at
 * the top of a component.
 */
export function useRenderedPart(
  target: ComponentHandle | AnyFactory,
  slot: string,
  slotProps: PartProps = NO_PROPS,
  elementProps: AnyProps = NO_PROPS,
  tag: ElementType = 'div',
  bound?: Bound,
): ReactNode {
  const factory = target instanceof ComponentHandle ? target.primitive : target
  const { context, providing } = scopesOf(factory)
  const above = useContext(context)
  const handle = target instanceof ComponentHandle ? target : above?.handle
  if (!handle) throw new Error(`The ${factory.name} ${slot} part must be used inside its root.`)
  const around = above && above.handle.instance === handle.instance ? above.around : NOTHING_AROUND

  const ownId = idOf(elementProps)
  const render = usePart(handle, slot, slotProps, around, needsState(elementProps), ownId, bound)
  if (!render.isPresent) return null

  const { shown } = pagePart(render.part)
  render.tag = tag
  render.elementProps = elementProps
  if (providing.has(slot)) render.scope = scopeInside(render, shown)
  else if (above?.handle !== handle) render.scope = handle
  if (shown && isSameOutput(shown, render)) {
    render.node = shown.node
    for (const name of shown.read) render.read.add(name)
  } else {
    const props = partProps(render.part, render.attributes, elementProps, ownId, bound?.taken)
    render.node = buildNode(render, tag, props, elementProps.render, context)
  }
  return render.node
}

/** Its name for pages; inside the kit it is called as the hook that it is. */
export { useRenderedPart as renderPart }

/** The id that the page gives the element, on the part or on the element in its place. */
function idOf({ id, render }: AnyProps): string | undefined {
  const own = id ?? (isValidElement<AnyProps>(render) ? render.props.id : undefined)
  return typeof own === 'string' ? own : undefined
}

/** What the parts inside this one find: its properties join those around it. */
function scopeInside({ part, handle, around, props }: PartRender, shown: PartRender | undefined): PartScope {
  if (shown?.scope && shown.handle === handle && shown.around === around && shown.props === props) return shown.scope
  const isKeyed = scopesOf(handle.primitive).keyed.has(part.slot)
  return { handle, around: { ...around, [part.slot]: isKeyed ? { ...props, value: part.key } : props } }
}

function buildNode(
  { state, read, scope }: PartRender,
  tag: ElementType,
  props: Record<string, unknown>,
  replacement: unknown,
  context: Context<PartScope | undefined>,
): ReactNode {
  const partState = state ? watchReads(state, read) : NO_PROPS
  if (!scope) return renderElement(tag, props, replacement, partState)
  const share = (node: ReactNode) => createElement(context, { value: scope }, node)
  // An element in the part's place may hold parts itself; otherwise only the children do.
  if (replacement) return share(renderElement(tag, props, replacement, partState))
  props.children = shareChildren(props.children, share)
  return renderElement(tag, props, undefined, partState)
}

/** Text holds no parts, so it needs nothing shared. */
function shareChildren(children: unknown, share: (node: ReactNode) => ReactNode): unknown {
  if (typeof children === 'function') return (state: object) => shareChildren(children(state), share)
  return typeof children === 'object' && children !== null ? share(children as ReactNode) : children
}
