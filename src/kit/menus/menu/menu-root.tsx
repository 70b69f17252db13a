import { type ComponentProps, isValidElement, type ReactNode, useCallback, useState } from 'react'
import type { AnyProps } from '#kit/core/merge-props.ts'
import { popupRoot } from '#kit/overlays/popup/page-parts.tsx'
import { ContentRegistration, MenuContent } from './menu-content.tsx'
import { MenuItems } from './menu-items.tsx'
import { menu } from './menu.ts'

const Root = popupRoot(menu)

export type MenuRootProps = Omit<ComponentProps<typeof Root>, 'parent'>

/** Holds a menu's triggers and its content. Items that are given as data get a content unless the page has its own. */
export function MenuRoot({ children, ...options }: MenuRootProps) {
  const { items } = options
  const [contents, setContents] = useState(0)
  const register = useCallback(() => {
    setContents(count => count + 1)
    return () => setContents(count => count - 1)
  }, [])
  const isMissing = items && contents === 0 && !holdsContent(children)
  return (
    <Root {...options}>
      <ContentRegistration value={items && register}>{children}</ContentRegistration>
      {isMissing && (
        <MenuContent>
          <MenuItems items={items} />
        </MenuContent>
      )}
    </Root>
  )
}

/** Spares the page the data's content where its own is in plain sight. */
function holdsContent(node: ReactNode): boolean {
  if (Array.isArray(node)) return node.some(holdsContent)
  if (!isValidElement<AnyProps>(node)) return false
  return node.type === MenuContent || holdsContent(node.props.children as ReactNode)
}
