import type { ComponentProps } from 'react'
import { DefaultContent } from '#kit/collections/list-parts/default-content.tsx'
import { popupRoot } from '#kit/overlays/popup/page-parts.tsx'
import { MenuContent } from './menu-content.tsx'
import { MenuItems } from './menu-items.tsx'
import { menu } from './menu.ts'

const Root = popupRoot(menu)

export type MenuRootProps = Omit<ComponentProps<typeof Root>, 'parent'>

/** Holds a menu's triggers and its content. Items that are given as data get a content unless the page has its own. */
export function MenuRoot({ children, ...options }: MenuRootProps) {
  const { items } = options
  const content = items && (
    <MenuContent>
      <MenuItems items={items} />
    </MenuContent>
  )
  return (
    <Root {...options}>
      <DefaultContent fallback={content}>{children}</DefaultContent>
    </Root>
  )
}
