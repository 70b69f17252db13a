import type { ComponentType, FunctionComponent, ReactNode } from 'react'
import type { AnyFactory, OptionsOf } from '#kit/core/declaring/define-component.ts'
import type { AnyProps } from '#kit/core/react/merge-props.ts'
import { scopesOf, useHandle } from '#kit/core/parts/part-scope.ts'
import { renderElement } from '#kit/core/react/render-element.ts'
import { useComponent } from '#kit/core/react/use-component.ts'
import { usePublishController } from './outside-trigger.tsx'
import type { PopupPresentation } from './popup-state.ts'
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
      <Scope value={handle}>
        <ContainerOf handle={handle} container={container}>
          {children}
        </ContainerOf>
      </Scope>
    )
  }
}

type ContentProps = {
  readonly container?: Container
  readonly inline?: boolean
  readonly render?: unknown
}

/** A content or a backdrop, rendered where the page wants its popups. As a sheet it lies in a viewport of its own. */
export function popupContent<Props extends ContentProps>(
  factory: AnyFactory,
  Content: ComponentType<Props>,
  Viewport?: ComponentType<{ readonly children?: ReactNode }>,
): FunctionComponent<Props> {
  return props => {
    const { container, inline, render } = props
    const target = usePopupContainer(factory, container)
    const { presentation }: { presentation?: string } = useHandle(factory)?.instance.options ?? {}
    const content =
      Viewport && presentation ? <Content {...props} render={inViewport(Viewport, render)} /> : <Content {...props} />
    return inline ? content : portal(content, target)
  }
}

const inViewport =
  (Viewport: ComponentType<{ readonly children?: ReactNode }>, render: unknown) =>
  (props: AnyProps, state: { readonly presentation?: PopupPresentation }) => {
    const content = renderElement('div', props, render, state)
    return state.presentation === 'sheet' ? <Viewport>{content}</Viewport> : content
  }
