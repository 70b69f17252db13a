import type { ReactElement, ReactNode } from 'react'
import { MenuTrigger } from '#kit/menus/menu/menu-parts.tsx'
import { MenuRoot } from '#kit/menus/menu/menu-root.tsx'

type AccountMenuProps = {
  /** The button that opens it. */
  readonly button: ReactElement
  readonly children: ReactNode
}

export const AccountMenu = ({ button, children }: AccountMenuProps) => (
  <MenuRoot>
    <MenuTrigger render={button} />
    {children}
  </MenuRoot>
)
