import type { ReactElement, ReactNode } from 'react'
import { MwMenuContent } from '#design/menus/menu.tsx'
import { MenuContextTrigger } from '#kit/menus/menu/menu-parts.tsx'
import { MenuRoot } from '#kit/menus/menu/menu-root.tsx'

type RowContextMenuProps = {
  readonly menu?: ReactNode
  readonly children: ReactElement
}

/** Gives a row its menu, which a right click opens. A row without one stays as it is. */
export const RowContextMenu = ({ menu, children }: RowContextMenuProps) =>
  menu ? (
    <MenuRoot>
      <MenuContextTrigger render={children} />
      <MwMenuContent>{menu}</MwMenuContent>
    </MenuRoot>
  ) : (
    children
  )
