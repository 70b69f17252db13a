import type { ReactNode } from 'react'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwMenuContent, MwMenuItem, MwMenuSeparator } from '#design/menus/menu.tsx'
import { MenuRoot } from '#kit/menus/menu/menu-root.tsx'
import { MenuTitle } from '../sidebar/menu-title.tsx'

type GroupChatMenuProps = {
  readonly name: string
  readonly defaultOpen?: boolean
  readonly onAddPeople: () => void
  readonly onRename: () => void
  readonly notifyItems?: ReactNode
  readonly onLeave: () => void
}

/** The heading of a group chat, which opens its menu. */
export const GroupChatMenu = ({ name, defaultOpen, notifyItems, ...on }: GroupChatMenuProps) => (
  <MenuRoot defaultOpen={defaultOpen}>
    <MenuTitle>{name}</MenuTitle>
    <MwMenuContent align="start">
      <MwMenuItem onSelect={on.onAddPeople}>
        <MwIcon name="invite" />
        Add people
      </MwMenuItem>
      <MwMenuItem onSelect={on.onRename}>
        <MwIcon name="edit" />
        Rename group
      </MwMenuItem>
      {notifyItems && <MwMenuSeparator />}
      {notifyItems}
      <MwMenuSeparator />
      <MwMenuItem destructive data-agent-confirm={`Leaves ${name}`} onSelect={on.onLeave}>
        Leave group
      </MwMenuItem>
    </MwMenuContent>
  </MenuRoot>
)
