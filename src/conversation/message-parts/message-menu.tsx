import type { ReactElement } from 'react'
import { MwMenuContent, MwMenuItem } from '#design/menus/menu.tsx'
import { MenuContextTrigger } from '#kit/menus/menu/menu-parts.tsx'
import { MenuRoot } from '#kit/menus/menu/menu-root.tsx'
import { irreversible } from '#src/agent/components/confirm-text.ts'

/** Something that can be done with a message. */
export type MessageMenuItem = {
  readonly label: string
  readonly disabled?: boolean
  readonly destructive?: boolean
  readonly onSelect: (withShift: boolean) => void
}

type MenuItemsProps = { readonly items: readonly MessageMenuItem[] }

export const MessageMenuItems = ({ items }: MenuItemsProps) =>
  items.map(({ label, disabled, destructive, onSelect }) => (
    <MwMenuItem
      key={label}
      disabled={disabled}
      destructive={destructive}
      data-agent-confirm={destructive ? irreversible(label) : undefined}
      onSelect={event => onSelect('shiftKey' in event && event.shiftKey === true)}
    >
      {label}
    </MwMenuItem>
  ))

type ContextMenuProps = MenuItemsProps & {
  /** Whose menu it is. */
  readonly label?: string
  readonly disabled?: boolean
  /** A message, which opens the menu. */
  readonly children: ReactElement
}

export const MessageContextMenu = ({ items, label, disabled, children }: ContextMenuProps) => (
  <MenuRoot>
    <MenuContextTrigger disabled={disabled} render={children} data-agent-subject={label} />
    <MwMenuContent aria-label={label}>
      <MessageMenuItems items={items} />
    </MwMenuContent>
  </MenuRoot>
)
