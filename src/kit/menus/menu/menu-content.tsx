import type { ComponentProps } from 'react'
import { useContentRegistration } from '#kit/collections/list-parts/default-content.tsx'
import { bindParts } from '#kit/core/react/bind-parts.ts'
import { requireHandle as useRequiredHandle } from '#kit/core/parts/part-scope.ts'
import { popupContent } from '#kit/overlays/popup/page-parts.tsx'
import { menu } from './menu.ts'

const { Content, Viewport } = bindParts(menu, { content: 'div', viewport: 'div' })
const Popup = popupContent(menu, Content, Viewport)

/** The open menu. That of a submenu stands where it is written. */
export function MenuContent(props: ComponentProps<typeof Content>) {
  const isNested = useRequiredHandle(menu).instance.get().nested
  useContentRegistration()
  return isNested ? <Content {...props} /> : <Popup {...props} />
}
export const MenuSubmenuContent = MenuContent
