import type { ComponentProps, MouseEvent, ReactNode } from 'react'
import { scrollIntoViewWithin } from '#kit/behaviours/scroll-into-view.ts'
import { ButtonRoot } from '#kit/controls/button/button-root.tsx'
import { MwSidebarMenuButton, MwSidebarMenuLink } from '#design/sidebar/sidebar-menu.tsx'
import { lastStep } from '#src/lib/steps.ts'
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
export function PlaceRow(props: PlaceRowProps) {
  const { href, unread, muted, onSelect, onPreload, isActive, ...rest } = props
  const look = { isActive, muted }
  const row =
    href === undefined ? (
      <MwSidebarMenuButton {...look} aria-current={isActive ? 'page' : undefined} />
    ) : (
      <MwSidebarMenuLink {...look} href={href} unread={unread} />
    )
  const follow = (event: MouseEvent) => {
    if (!isPlainClick(event)) return
    event.preventDefault()
    onSelect()
  }
  return (
    <ButtonRoot
      {...rest}
      ref={isActive ? showRow : undefined}
      onPointerEnter={onPreload}
      onFocus={onPreload}
      onClick={follow}
      render={row}
    />
  )
}

/** A link or a search may lead to a place far down in the list. Under a hand that presses there, the list stays still. */
function showRow(row: HTMLElement | null) {
  const step = lastStep()
  const list = row?.closest('nav') ?? row
  const isPressed = step instanceof PointerEvent && step.target instanceof Node && list?.contains(step.target)
  if (row && !isPressed) scrollIntoViewWithin(row, row.closest('aside') ?? undefined)
}
