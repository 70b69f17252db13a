import { type ReactNode, Suspense } from 'react'
import { MwMenuContent } from '#design/menus/menu.tsx'
import { MenuRoot } from '#kit/menus/menu/menu-root.tsx'
import { MenuTitle } from './menu-title.tsx'

/** A title with these items in its menu. */
export const TitleMenu = ({ title, children }: { readonly title: string; readonly children: ReactNode }) => (
  <MenuRoot>
    <MenuTitle aria-label={title ? undefined : 'Switch server'}>{title}</MenuTitle>
    <MwMenuContent align="start">
      <Suspense>{children}</Suspense>
    </MwMenuContent>
  </MenuRoot>
)
