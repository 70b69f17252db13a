import type { ReactNode } from 'react'
import { MwPanelHeaderTitle } from '#design/frame/panel-header.tsx'
import { MenuTrigger } from '#kit/menus/menu/menu-parts.tsx'

type MenuTitleProps = { readonly 'aria-label'?: string; readonly children?: ReactNode }

/** A title that opens the menu around it. */
export const MenuTitle = ({ children, ...rest }: MenuTitleProps) => (
  <MwPanelHeaderTitle {...rest} menu render={<MenuTrigger />}>
    {children}
  </MwPanelHeaderTitle>
)
