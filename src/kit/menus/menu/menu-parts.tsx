import { type ComponentProps, type ReactNode, useId } from 'react'
import { shortcutHint } from '#kit/behaviours/shortcut-hint.ts'
import { bindParts, type ElementProps } from '#kit/core/react/bind-parts.ts'
import {
  enclosingPartProps as useEnclosingPart,
  markProviding,
  requireHandle as useRequiredHandle,
  useHandle,
} from '#kit/core/parts/part-scope.ts'
import { useRenderedPart } from '#kit/core/react/use-rendered-part.ts'
import { triggerOrFallback } from '#kit/overlays/popup/outside-trigger.tsx'
import { popupRoot } from '#kit/overlays/popup/page-parts.tsx'
import { contextTriggerSlot } from './context-trigger.ts'
import { itemId } from './item-slots.ts'
import { menu } from './menu.ts'

const parts = bindParts(menu, {
  trigger: 'button',
  item: 'div',
  group: 'div',
  separator: 'div',
  shortcut: 'span',
})
const Root = popupRoot(menu)
markProviding(menu, 'group')

export const MenuTrigger = triggerOrFallback(menu, parts.Trigger, 'button')

const contextMenus = { slots: { 'context-trigger': contextTriggerSlot } }
type AreaProps = {
  readonly disabled?: boolean
  /** What the area hands to the menu. */
  readonly payload?: unknown
}
type AreaState = { readonly open: boolean; readonly disabled: boolean }

/** An area that opens the menu in place of the browser's: by a right click, a long touch or the key for it. */
export const MenuContextTrigger = triggerOrFallback(menu, ContextTrigger, 'div')

function ContextTrigger(props: AreaProps & ElementProps<'div', keyof AreaProps, AreaState>) {
  const { disabled, payload, ...element } = props
  useRequiredHandle(menu).instance.use(contextMenus)
  return useRenderedPart(menu, 'context-trigger', { id: useId(), disabled, payload }, element, 'div')
}

export const MenuGroup = parts.Group
export const MenuSeparator = parts.Separator

/** Names the radio group around it, else the group. */
export function MenuGroupLabel(props: ElementProps<'div', never, object>) {
  const radioGroup = useEnclosingPart(menu, 'radio-group')
  const group = useEnclosingPart(menu, 'group')
  const { id } = radioGroup ?? group ?? {}
  if (typeof id !== 'string') throw new Error('<MenuGroupLabel> must be used inside <MenuGroup> or <MenuRadioGroup>.')
  return useRenderedPart(menu, 'group-label', { id: useId(), group: id }, props, 'div')
}

type ItemProps = ComponentProps<typeof parts.Item>

/** An item that runs an action; its shortcut is shown after what it holds. */
export function MenuItem(props: ItemProps) {
  const { shortcut, children } = props
  const root = useHandle(menu)?.instance.id
  const ownId = useId()
  const item = { ...props, id: props.id ?? itemId(root, ownId) }
  // Called, not rendered: one component less for each item of a long menu.
  if (!shortcut) return parts.Item(item)
  const withShortcut = (content: ReactNode) => (
    <>
      {content}
      <parts.Shortcut>{({ apple }) => shortcutHint(shortcut, apple)}</parts.Shortcut>
    </>
  )
  return parts.Item({
    ...item,
    children: typeof children === 'function' ? state => withShortcut(children(state)) : withShortcut(children),
  })
}

type SubmenuRootProps = Omit<ComponentProps<typeof Root>, 'parent' | 'menubar' | 'items'>

/** A menu that opens from an item of the menu around it. */
export function MenuSubmenuRoot(props: SubmenuRootProps) {
  return <Root {...props} parent={useRequiredHandle(menu).api} />
}
export const MenuSubmenuTrigger = parts.Trigger
