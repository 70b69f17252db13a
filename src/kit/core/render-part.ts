import { type Context, createElement, type ElementType, isValidElement, type ReactNode, useContext } from 'react'
import { ComponentHandle, NOTHING_AROUND, type PartScope } from './component-handle.ts'
import type { AnyFactory } from './define-component.ts'
import type { AnyProps } from './merge-props.ts'
import { pagePart } from './page-part.ts'
import { type PartOutput, reusableOutput } from './part-output.ts'
import { partProps } from './part-props.ts'
import { type PartRender, watchReads } from './part-render.ts'
import { scopesOf } from './part-scope.ts'
import type { Part, PartProps } from './part.ts'
import { needsState, renderElement } from './render-element.ts'
import { usePart } from './use-part.ts'

const NO_PROPS = {}

/**
 * Renders one part of a component: of the given instance, or of the nearest enclosing one. Like a hook, it belongs at
 * the top of a component.
 */
function useRenderedPart(
  target: ComponentHandle | AnyFactory,
  slot: string,
  slotProps: PartProps = NO_PROPS,
  elementProps: AnyProps = NO_PROPS,
  tag: ElementType = 'div',
): ReactNode {
  const factory = target instanceof ComponentHandle ? target.primitive : target
  const { context, providing } = scopesOf(factory)
  const above = useContext(context)
  const handle = target instanceof ComponentHandle ? target : above?.handle
  if (!handle) throw new Error(`The ${factory.name} ${slot} part must be used inside its root.`)
  const around = above && above.handle.instance === handle.instance ? above.around : NOTHING_AROUND

  const ownId = idOf(elementProps)
  const { part, render } = usePart(handle, slot, slotProps, around, needsState(elementProps), ownId)
  if (!render.isPresent) return null

  const { shown } = pagePart(part)
  const isInside = above?.handle === handle
  const scope = providing.has(slot) ? scopeInside(part, render, shown) : isInside ? undefined : handle.scope
  const sources = { tag, elementProps, scope }
  render.output = reusableOutput(shown, render, sources) ?? {
    ...sources,
    node: buildNode(part, render, sources, context, ownId),
  }
  return render.output.node
}

export { useRenderedPart as renderPart }

/** The id that the page gives the element, on the part or on the element in its place. */
function idOf({ id, render }: AnyProps): string | undefined {
  const own = id ?? (isValidElement<AnyProps>(render) ? render.props.id : undefined)
  return typeof own === 'string' ? own : undefined
}

/** What the parts inside this one find: its properties join those around it. */
function scopeInside(part: Part, { handle, around, props }: PartRender, shown: PartRender | undefined): PartScope {
  const last = shown?.output?.scope
  if (last && shown.handle === handle && shown.around === around && shown.props === props) return last
  const isKeyed = scopesOf(handle.primitive).keyed.has(part.slot)
  return { handle, around: { ...around, [part.slot]: isKeyed ? { ...props, value: part.key } : props } }
}

function buildNode(
  part: Part,
  render: PartRender,
  { tag, elementProps, scope }: Omit<PartOutput, 'node'>,
  context: Context<PartScope | undefined>,
  ownId: string | undefined,
): ReactNode {
  const { render: replacement } = elementProps
  const props = partProps(part, render.attributes, elementProps, ownId)
  const state = render.state ? watchReads(render.state, render.read) : NO_PROPS
  if (!scope) return renderElement(tag, props, replacement, state)
  const share = (node: ReactNode) => createElement(context, { value: scope }, node)
  // An element in the part's place may hold parts itself; otherwise only the children do.
  if (replacement) return share(renderElement(tag, props, replacement, state))
  props.children = shareChildren(props.children, share)
  return renderElement(tag, props, undefined, state)
}

/** Text holds no parts, so it needs nothing shared. */
function shareChildren(children: unknown, share: (node: ReactNode) => ReactNode): unknown {
  if (typeof children === 'function') return (state: object) => shareChildren(children(state), share)
  return typeof children === 'object' && children !== null ? share(children as ReactNode) : children
}
