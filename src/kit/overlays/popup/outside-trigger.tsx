import {
  type ComponentType,
  createContext,
  type FunctionComponent,
  type JSX,
  type ReactNode,
  useContext,
  useLayoutEffect,
  useState,
  useSyncExternalStore,
} from 'react'
import { createListeners } from '#src/lib/listeners.ts'
import type { ComponentHandle } from '#kit/core/react/component-handle.ts'
import type { AnyFactory } from '#kit/core/declaring/define-component.ts'
import { type AnyProps, mergeProps } from '#kit/core/react/merge-props.ts'
import { focusByKit } from '#kit/core/input/modality.ts'
import { deepActiveElement } from '#kit/core/input/page.ts'
import { scopesOf } from '#kit/core/parts/part-scope.ts'
import { renderElement } from '#kit/core/react/render-element.ts'

type Tag = keyof JSX.IntrinsicElements
type WithController<Props> = Props & { readonly controller?: object | null }

/** Lets triggers that lie elsewhere find the root by the controller that both have. */
export function usePublishController(controller: object | null | undefined, handle: ComponentHandle) {
  useLayoutEffect(() => {
    if (!controller) return undefined
    const place = placeOf(controller)
    place.publish(handle)
    return () => place.publish(undefined)
  }, [controller, handle])
}

/**
 * A trigger that works inside its root, and outside it with the root's controller. Until there is a root it is a plain
 * element in the closed state, to which the component may add.
 */
export function triggerOrFallback<Props extends object>(
  factory: AnyFactory,
  Trigger: ComponentType<Props>,
  tag: Tag,
  closedState?: object,
): FunctionComponent<WithController<Props>> {
  const { context: Scope } = scopesOf(factory)
  const OwnTrigger = (props: Props) =>
    useContext(Scope) ? <Trigger {...props} /> : renderClosed(tag, props, closedState)
  const OutsideTrigger = ({ controller, props }: { readonly controller: object; readonly props: Props }) => {
    const { subscribe, get } = placeOf(controller)
    const handle = useSyncExternalStore(subscribe, get)
    const [keepFocus] = useState(focusKeeper)
    const { ref }: { readonly ref?: unknown } = props
    const kept = { ...props, ...mergeProps({ ref: keepFocus }, { ref }) }
    if (!handle) return <OwnTrigger {...kept} />
    return (
      <Scope value={handle}>
        <Trigger {...kept} />
      </Scope>
    )
  }
  return ({ controller, ...rest }) => {
    // The rest of the type are the trigger's own properties.
    const props = rest as unknown as Props
    return controller ? <OutsideTrigger controller={controller} props={props} /> : <OwnTrigger {...props} />
  }
}

/** A reference that passes the focus on when another element takes the place of the one that has it. */
function focusKeeper() {
  let hadFocus = false
  return (element: HTMLElement) => {
    const { ownerDocument } = element
    if (hadFocus && deepActiveElement(ownerDocument) === ownerDocument.body) focusByKit(element)
    return () => {
      hadFocus = deepActiveElement(ownerDocument) === element
    }
  }
}

/** Where the root with a controller is found. */
class PublishedRoot {
  #handle: ComponentHandle | undefined
  readonly #listeners = createListeners()

  publish(handle: ComponentHandle | undefined) {
    this.#handle = handle
    this.#listeners.tell()
  }

  readonly get = () => this.#handle
  readonly subscribe = this.#listeners.add
}
const places = new WeakMap<object, PublishedRoot>()

function placeOf(controller: object): PublishedRoot {
  const place = places.get(controller) ?? new PublishedRoot()
  places.set(controller, place)
  return place
}

const InsideClosedTrigger = createContext(false)

function renderClosed(tag: Tag, props: object, closedState: object | undefined): ReactNode {
  const given: AnyProps = { ...props }
  const { disabled, focusableWhenDisabled, payload: _payload, shortcut: _shortcut, render, ...rest } = given
  const state = { open: false, disabled: !!disabled, ...closedState }
  const asButton = {
    type: 'button',
    disabled: disabled && !focusableWhenDisabled,
    'aria-disabled': disabled && focusableWhenDisabled ? true : undefined,
  }
  const closed = renderElement(tag, tag === 'button' ? { ...asButton, ...rest } : rest, render, state)
  return <InsideClosedTrigger value>{closed}</InsideClosedTrigger>
}

/** The text of a trigger's shortcut. In a trigger that has no root yet there is none. */
export function triggerShortcutText<Props extends object>(
  factory: AnyFactory,
  name: string,
  Shortcut: ComponentType<Props>,
): FunctionComponent<Props> {
  const { context } = scopesOf(factory)
  return props => {
    const isInside = useContext(context) !== undefined
    const hasNone = useContext(InsideClosedTrigger)
    if (!isInside && !hasNone) throw new Error(`${name} parts must be used inside <${name}>.`)
    return isInside ? <Shortcut {...props} /> : null
  }
}
