import type { ComponentType, FunctionComponent, ReactNode } from 'react'
import type { AnyFactory, OptionsOf } from '#kit/core/define-component.ts'
import { scopesOf } from '#kit/core/part-scope.ts'
import { useComponent } from '#kit/core/use-component.ts'
import { usePublishController } from './outside-trigger.tsx'
import { ContainerOf, portal, usePopupContainer } from './portal.tsx'

type Container = HTMLElement | null
type RootOptions = { readonly container?: Container; readonly controller?: object }

/** The root of a popup component: its parts find it around them, and triggers elsewhere by its controller. */
export function popupRoot<F extends AnyFactory>(
  factory: F,
): FunctionComponent<OptionsOf<F> & { readonly children?: ReactNode }> {
  const { context: Scope } = scopesOf(factory)
  return ({ children, ...options }) => {
    const { container, controller }: RootOptions = options
    const handle = useComponent(factory, options as OptionsOf<F>)
    usePublishController(controller, handle)
    return (
      <Scope value={handle.scope}>
        <ContainerOf handle={handle} container={container}>
          {children}
        </ContainerOf>
      </Scope>
    )
  }
}

type ContentProps = { readonly container?: Container; readonly inline?: boolean }

/** A content or a backdrop, rendered where the page wants its popups. */
export function popupContent<Props extends ContentProps>(
  factory: AnyFactory,
  Content: ComponentType<Props>,
): FunctionComponent<Props> {
  return props => {
    const container = usePopupContainer(factory, props.container)
    const content = <Content {...props} />
    return props.inline ? content : portal(content, container)
  }
}
