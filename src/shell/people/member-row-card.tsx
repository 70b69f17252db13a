import type { ReactElement, ReactNode } from 'react'
import { MwPopoverContent } from '#design/overlays/popover.tsx'
import { PopoverRoot, PopoverTrigger } from '#kit/overlays/popover/popover-parts.tsx'

type MemberRowCardProps = {
  /** Opens the card. */
  readonly row: ReactElement
  readonly card: ReactNode
  readonly label: string
}

/** How far popups stay away from the edges of the window, in pixels. */
export const EDGE_ROOM = 56

/** A row that opens somebody's profile beside the list. */
export const MemberRowCard = ({ row, card, label }: MemberRowCardProps) => (
  <PopoverRoot>
    <PopoverTrigger render={row} />
    <MwPopoverContent flush side="left" align="start" collisionPadding={EDGE_ROOM} aria-label={label}>
      {card}
    </MwPopoverContent>
  </PopoverRoot>
)

export const profileLabel = (name: string): string => `${name}’s profile`
