import { type ReactElement, type ReactNode, Suspense } from 'react'
import { MwMenuContent } from '#design/menus/menu.tsx'
import { MenuContextTrigger } from '#kit/menus/menu/menu-parts.tsx'
import { MenuRoot } from '#kit/menus/menu/menu-root.tsx'

type ContextMenuProps = { readonly menu: ReactNode; readonly children: ReactElement }

/** An element with a menu that a right click opens. */
export const ContextMenu = ({ menu, children }: ContextMenuProps) => (
  <MenuRoot>
    <MenuContextTrigger render={children} />
    <MwMenuContent>
      <Suspense>{menu}</Suspense>
    </MwMenuContent>
  </MenuRoot>
)
