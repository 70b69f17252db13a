import { Fragment, type ReactNode, useState } from 'react'
import { MwPopoverContent } from '#design/overlays/popover.tsx'
import { PopoverRoot } from '#kit/overlays/popover/popover-parts.tsx'
import { useFollowedItem } from '#src/agent/following/opened-items.ts'
import { keyOfRow, type MemberRow } from './people-rows.ts'

type MemberCardsProps = {
  readonly members: readonly MemberRow[]
  /** The list. Each row is a trigger whose payload and `data-member` are the row's key. */
  readonly children: ReactNode
}

/** How far popups stay away from the edges of the window, in pixels. */
export const EDGE_ROOM = 56

/** Opens somebody's profile beside the list. It stays when their row moves, as that of a bot does which begins to work. */
export function MemberCards({ members, children }: MemberCardsProps) {
  const [isOpen, setOpen] = useState(false)
  const [key, setKey] = useState<unknown>()
  const row = members.find(member => keyOfRow(member) === key)
  useFollowedItem('member', isOpen && row ? keyOfRow(row) : undefined, led => {
    if (led !== undefined) setKey(led)
    setOpen(led !== undefined)
  })
  return (
    <PopoverRoot open={isOpen && row !== undefined} onOpenChange={setOpen} onPayloadChange={setKey}>
      {children}
      <MwPopoverContent
        flush
        anchor={row && `[data-member="${CSS.escape(keyOfRow(row))}"]`}
        side="left"
        align="start"
        collisionPadding={EDGE_ROOM}
        aria-label={row && `${row.name}’s profile`}
      >
        <Fragment key={String(key)}>{row?.card}</Fragment>
      </MwPopoverContent>
    </PopoverRoot>
  )
}
