import {
  createContext,
  type ElementType,
  type ReactNode,
  useCallback,
  useContext,
  useId,
  useSyncExternalStore,
} from 'react'
import type { ElementProps } from '#kit/core/react/bind-parts.ts'
import type { ComponentHandle } from '#kit/core/react/component-handle.ts'
import type { OptionsOf, PartStateOf } from '#kit/core/declaring/define-component.ts'
import { useRenderedPart } from '#kit/core/react/use-rendered-part.ts'
import { useComponent } from '#kit/core/react/use-component.ts'
import { portal } from '../popup/portal.tsx'
import type { ToastItem } from './toast-items.ts'
import type { ToastPress, ToastRecord } from './toast-record.ts'
import { toast } from './toast.ts'

type Slots = typeof toast.slots
type PartProps<Tag extends 'section' | 'li' | 'div' | 'button', Slot extends keyof Slots> = ElementProps<
  Tag,
  never,
  PartStateOf<typeof toast, Slot>
>
type RenderToast = (toast: ToastRecord, item: ToastItem) => ReactNode

export type ToastRegionProps = Omit<OptionsOf<typeof toast>, 'placed' | 'label'> &
  Omit<PartProps<'section', 'region'>, 'children'> & {
    /** Renders one toast; without it each gets the default one. */
    readonly children?: RenderToast
    /** Where the region is rendered; in place without one. */
    readonly container?: HTMLElement | null
  }

/** The place on the page where a toaster's toasts appear. */
export function ToastRegion(props: ToastRegionProps) {
  const { toaster, side, align, maxVisible, expanded, shortcut, pendingAnnouncement, ...others } = props
  const { 'aria-label': label, container, children = renderDefault, ...elementProps } = others
  const options = { toaster, side, align, maxVisible, expanded, shortcut, pendingAnnouncement, label, placed: true }
  const handle = useComponent(toast, options)
  const list = <ToastList handle={handle} render={children} />
  return portal(useRenderedPart(handle, 'region', undefined, { ...elementProps, children: list }, 'section'), container)
}

/** The toast that the parts around belong to. */
const CurrentItem = createContext<ToastItem | undefined>(undefined)

function useToast(part: string): ToastRecord {
  const item = useContext(CurrentItem)
  if (!item) throw new Error(`${part} must be used inside <Toast>, in a <ToastRegion>.`)
  return item.toast
}

function ToastList(props: { readonly handle: ComponentHandle<typeof toast>; readonly render: RenderToast }) {
  const { instance } = props.handle
  const subscribe = useCallback((listener: () => void) => instance.subscribe(listener), [instance])
  const items = useSyncExternalStore(subscribe, () => instance.get().items)
  // A new toast with the id of one that still leaves gets an element of its own.
  const children = items.map(item => (
    <CurrentItem key={item.toast.order} value={item}>
      {props.render(item.toast, item)}
    </CurrentItem>
  ))
  return useRenderedPart(toast, 'list', undefined, { children }, 'ol')
}

const renderDefault: RenderToast = ({ action, cancel }) => (
  <ToastRoot>
    <div>
      <ToastTitle />
      <ToastDescription />
    </div>
    {action && <ToastAction />}
    {cancel && <ToastClose action={cancel.onCancel}>{cancel.label}</ToastClose>}
  </ToastRoot>
)

export const ToastRoot = (props: PartProps<'li', 'root'>) =>
  useRenderedPart(toast, 'root', { id: useToast('Toast').id }, props, 'li')

export function ToastTitle({ children, ...props }: PartProps<'div', 'title'>) {
  const { id, title } = useToast('ToastTitle')
  const text = children ?? title
  return isAbsent(text) ? null : <Part tag="div" slot="title" own={{ id }} element={{ ...props, children: text }} />
}

export function ToastDescription({ children, ...props }: PartProps<'div', 'description'>) {
  const { id, description } = useToast('ToastDescription')
  const text = children ?? description
  return isAbsent(text) ? null : (
    <Part tag="div" slot="description" own={{ id }} element={{ ...props, children: text }} />
  )
}

type ToastActionProps = PartProps<'button', 'action'> & {
  /** In place of what the toast's record says. */
  readonly onAction?: ToastPress
  readonly dismiss?: boolean
}

export function ToastAction({ onAction, dismiss, children, ...props }: ToastActionProps) {
  const key = useId()
  const { id, action } = useToast('ToastAction')
  if (!action && !onAction) return null
  const own = {
    id: key,
    toast: id,
    action: onAction ?? action?.onAction,
    dismiss: dismiss ?? action?.dismiss,
    href: action?.href,
  }
  const element = { ...props, children: children ?? action?.label }
  return <Part tag={own.href === undefined ? 'button' : 'a'} slot="action" own={own} element={element} />
}

/** Closes the toast; an `action` runs before that. */
export function ToastClose({ action, ...props }: PartProps<'button', 'close'> & { readonly action?: ToastPress }) {
  const key = useId()
  const { id } = useToast('ToastClose')
  return useRenderedPart(toast, 'close', { id: key, toast: id, action }, props, 'button')
}

const isAbsent = (text: unknown) => text === undefined || text === null

type Fields = { readonly [name: string]: unknown }

/** A part that isn't always there. */
const Part = (props: { tag: ElementType; slot: keyof Slots; own: Fields; element: Fields }) =>
  useRenderedPart(toast, props.slot, props.own, props.element, props.tag)
