import { type ComponentProps, createContext, useContext, useLayoutEffect } from 'react'
import { bindParts } from '#kit/core/bind-parts.ts'
import { requireHandle as useRequiredHandle } from '#kit/core/part-scope.ts'
import { popupContent } from '#kit/overlays/popup/page-parts.tsx'
import { menu } from './menu.ts'

const { Content, Viewport } = bindParts(menu, { content: 'div', viewport: 'div' })
const Popup = popupContent(menu, Content, Viewport)

/** Tells the root of a menu that the page renders a content, until the result is called. */
export const ContentRegistration = createContext<(() => () => void) | undefined>(undefined)

/** The open menu. That of a submenu stands where it is written. */
export function MenuContent(props: ComponentProps<typeof Content>) {
  const isNested = useRequiredHandle(menu).instance.get().nested
  const register = useContext(ContentRegistration)
  useLayoutEffect(() => (isNested ? undefined : register?.()), [isNested, register])
  return isNested ? <Content {...props} /> : <Popup {...props} />
}
export const MenuSubmenuContent = MenuContent
