import type { ComponentProps, MouseEvent, ReactNode } from 'react'
import { MwSidebarMenuButton, MwSidebarMenuLink } from '#design/sidebar/sidebar-menu.tsx'
import { isPlainClick } from '#src/navigation/navigation.ts'

type Shared = Pick<ComponentProps<'a'>, 'className' | 'title'> & { readonly [data: `data-${string}`]: unknown }
type PlaceRowProps = Shared & {
  /** With an address it is a link, which can also be opened elsewhere. */
  readonly href?: string
  readonly isActive?: boolean
  readonly unread?: boolean
  readonly muted?: boolean
  readonly onSelect: () => void
  /** It is likely that the person goes there. */
  readonly onPreload?: () => void
  readonly children: ReactNode
}

/** A row that leads to a place. */
export function PlaceRow({ href, unread, onSelect, onPreload, isActive, ...rest }: PlaceRowProps) {
  const preload = { onPointerEnter: onPreload, onFocus: onPreload }
  if (href === undefined) {
    const current = isActive ? 'page' : undefined
    return <MwSidebarMenuButton {...rest} {...preload} isActive={isActive} aria-current={current} onClick={onSelect} />
  }
  const follow = (event: MouseEvent) => {
    if (!isPlainClick(event)) return
    event.preventDefault()
    onSelect()
  }
  return <MwSidebarMenuLink {...rest} {...preload} href={href} isActive={isActive} unread={unread} onClick={follow} />
}
