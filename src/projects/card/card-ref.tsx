import type { ReactNode } from 'react'
import { IconButton } from '#design/button/icon-button.tsx'
import { LinkButton } from '#design/button/link-button.tsx'
import { MwRow } from '#design/layout/stacks.tsx'
import { MwTicketStatus } from '#design/ticket/ticket-marks.tsx'
import { MwTicketKey } from '#design/ticket/ticket.tsx'
import { Text } from '#design/type/text.tsx'
import type { Card } from '#modules/card/data.ts'
import { cardStateLabels, cardStateStatus } from '#modules/card/labels.ts'

export type OpenCard = ((cardId: string) => void) | undefined

/** A card that another one is linked with. */
export const CardRef = ({ card, onOpen }: { readonly card: Card; readonly onOpen: OpenCard }) => (
  <>
    <MwTicketStatus status={cardStateStatus[card.state]} aria-label={cardStateLabels[card.state]} />
    <MwTicketKey>{card.key}</MwTicketKey>
    <NameOrButton onClick={onOpen && (() => onOpen(card.id))}>{card.title}</NameOrButton>
  </>
)

type NameProps = { readonly children: string; readonly onClick: (() => void) | undefined }

/** A name, which opens what it names where that is possible. */
export const NameOrButton = ({ children, onClick }: NameProps) =>
  onClick ? <LinkButton onClick={onClick}>{children}</LinkButton> : <Text>{children}</Text>

type LinkedRowProps = {
  readonly as?: 'li' | 'div'
  readonly removeLabel: string
  /** Only for those who may. */
  readonly onRemove: (() => void) | undefined
  readonly children: ReactNode
}

/** Something that is linked with a card, with the way to take it off. */
export const LinkedRow = ({ as = 'li', removeLabel, onRemove, children }: LinkedRowProps) => (
  <MwRow as={as} gap={2} wrap={false}>
    {children}
    {onRemove && (
      <IconButton
        icon="close"
        iconSize="small"
        size="icon-extra-small"
        tone="muted"
        aria-label={removeLabel}
        onClick={onRemove}
      />
    )}
  </MwRow>
)
