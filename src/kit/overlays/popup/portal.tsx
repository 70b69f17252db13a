import { createContext, type ReactNode, useContext, useMemo } from 'react'
import { createPortal } from 'react-dom'
import type { ComponentHandle } from '#kit/core/react/component-handle.ts'
import type { AnyFactory } from '#kit/core/declaring/define-component.ts'
import { portalContainer } from '#kit/core/input/page.ts'
import { useHandle } from '#kit/core/parts/part-scope.ts'

type Container = HTMLElement | null | undefined

/** Where the page wants the parts of a component, and where the popup around them lies. */
const RootContainer = createContext<{ readonly instance: object; readonly container: Container } | undefined>(undefined)
const EnclosingContainer = createContext<Container>(undefined)

/** Offers the component's own parts a container to be rendered into. */
export function ContainerOf(props: {
  readonly handle: ComponentHandle
  readonly container: Container
  readonly children: ReactNode
}) {
  const { container, children } = props
  const { instance } = props.handle
  const value = useMemo(() => ({ instance, container }), [instance, container])
  return <RootContainer value={value}>{children}</RootContainer>
}

/** The container that a part gets: its own, else its root's, else that of the popup around it. */
export function usePopupContainer(factory: AnyFactory, own: Container): Container {
  const root = useContext(RootContainer)
  const enclosing = useContext(EnclosingContainer)
  const instance = useHandle(factory)?.instance
  return own ?? (root?.instance === instance ? root?.container : undefined) ?? enclosing
}

/** Renders a popup into the container; without one it stays in place, and the top layer lifts it. */
export function portal(popup: ReactNode, container: Container): ReactNode {
  const target = portalContainer(container)
  if (!target) return popup
  return createPortal(container ? <EnclosingContainer value={container}>{popup}</EnclosingContainer> : popup, target)
}
