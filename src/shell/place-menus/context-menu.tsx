import { type ReactElement, type ReactNode, Suspense } from 'react'
import { MwMenuContent } from '#design/menus/menu.tsx'
import { MenuContextTrigger } from '#kit/menus/menu/menu-parts.tsx'
import { MenuRoot } from '#kit/menus/menu/menu-root.tsx'

type ContextMenuProps = {
  /** What it is the menu of. */
  readonly label: string
  readonly menu: ReactNode
  readonly children: ReactElement
}

/** An element with a menu that a right click opens. */
export const ContextMenu = ({ label, menu, children }: ContextMenuProps) => (
  <MenuRoot>
    <MenuContextTrigger render={children} data-agent-subject={label} />
    <MwMenuContent aria-label={label}>
      <Suspense>{menu}</Suspense>
    </MwMenuContent>
  </MenuRoot>
)
