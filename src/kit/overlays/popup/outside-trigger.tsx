import { type ComponentType, type JSX, useContext, useLayoutEffect, useSyncExternalStore } from 'react'
import type { ComponentHandle } from '#kit/core/component-handle.ts'
import type { AnyFactory } from '#kit/core/define-component.ts'
import type { AnyProps } from '#kit/core/merge-props.ts'
import { scopesOf } from '#kit/core/part-scope.ts'
import { renderElement } from '#kit/core/render-element.ts'

type Controller = object | null | undefined
type Published = { handle: ComponentHandle | undefined; readonly listeners: Set<() => void> }

const published = new WeakMap<object, Published>()

/** Lets triggers that lie elsewhere find a root by the controller that both have. */
export function usePublishController(controller: Controller, handle: ComponentHandle) {
  useLayoutEffect(() => {
    if (!controller) return undefined
    publishController(controller, handle)
    return () => publishController(controller, undefined)
  }, [controller, handle])
}

/**
 * A trigger that works inside its root, and outside it with the root's controller. Until there is a root it is a plain
 * element in the closed state.
 */
export function triggerOrFallback<Props extends object>(
  factory: AnyFactory,
  Trigger: ComponentType<Props>,
  tag: keyof JSX.IntrinsicElements,
  closedState: object = {},
) {
  const { context: Scope } = scopesOf(factory)
  return function PopupTrigger({ controller, ...props }: Props & { readonly controller?: Controller }) {
    const enclosing = useContext(Scope)
    const handle = usePublishedHandle(controller)
    const given = props as unknown as Props
    if (handle) {
      return (
        <Scope value={handle.scope}>
          <Trigger {...given} />
        </Scope>
      )
    }
    return enclosing ? <Trigger {...given} /> : renderClosed(tag, props, closedState)
  }
}

function usePublishedHandle(controller: Controller): ComponentHandle | undefined {
  const entry = controller ? publishedAt(controller) : undefined
  const subscribe = (listener: () => void) => {
    entry?.listeners.add(listener)
    return () => entry?.listeners.delete(listener)
  }
  return useSyncExternalStore(subscribe, () => entry?.handle)
}

function publishController(controller: object, handle: ComponentHandle | undefined) {
  const entry = publishedAt(controller)
  entry.handle = handle
  for (const listener of entry.listeners) listener()
}

function publishedAt(controller: object): Published {
  const entry = published.get(controller) ?? { handle: undefined, listeners: new Set() }
  published.set(controller, entry)
  return entry
}

function renderClosed(tag: keyof JSX.IntrinsicElements, props: AnyProps, state: object) {
  const { disabled, focusableWhenDisabled, payload: _payload, shortcut: _shortcut, render, ...rest } = props
  const closed: AnyProps =
    tag === 'button'
      ? {
          type: 'button',
          ...rest,
          disabled: disabled && !focusableWhenDisabled,
          'aria-disabled': disabled && focusableWhenDisabled ? true : undefined,
        }
      : rest
  return renderElement(tag, closed, render, { open: false, disabled: !!disabled, ...state })
}
