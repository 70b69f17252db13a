import { onItemKey } from '#design/items/item-keys.ts'
import { MwStack } from '#design/layout/stacks.tsx'
import { MwTicketStatus } from '#design/ticket/ticket-marks.tsx'
import { MwTicketDetail, MwTicketKey, MwTicketList, MwTicketListItem, MwTicketTitle } from '#design/ticket/ticket.tsx'
import { ButtonRoot } from '#kit/controls/button/button-root.tsx'
import { cardStates } from '#modules/card/data.ts'
import { cardStateLabels, cardStateStatus } from '#modules/card/labels.ts'
import { formatShortDate } from '#src/lib/time/format-time.ts'
import { fieldOpener } from '../card/field-opener.ts'
import { CollapsibleSection } from '../rows/collapsible-section.tsx'
import { ServerCardMeta } from './server-card-face.tsx'
import { openLabel, type ServerCardsViewProps } from './server-cards-columns.tsx'

/** The columns of the board, one below the other. Empty ones are left out. */
export const ServerCardsList = ({ rows, showsProject, onOpen }: ServerCardsViewProps) => (
  <MwStack gap={4}>
    {cardStates.map(state => {
      const inState = rows.filter(({ card }) => card.state === state)
      const status = cardStateStatus[state]
      return (
        inState.length > 0 && (
          <CollapsibleSection
            key={state}
            band
            label={cardStateLabels[state]}
            icon={<MwTicketStatus status={status} aria-hidden="true" />}
            count={inState.length}
          >
            <MwStack paddingInline={3} paddingBlock={2}>
              <MwTicketList aria-label={cardStateLabels[state]}>
                {inState.map(row => (
                  <MwTicketListItem
                    key={row.card.id}
                    status={status}
                    interactive
                    render={<ButtonRoot />}
                    aria-label={openLabel(row)}
                    onClick={() => onOpen(row.card.id)}
                    onKeyDown={event =>
                      onItemKey(event, { s: row.project.canEdit && fieldOpener('Status', () => onOpen(row.card.id)) })
                    }
                  >
                    <MwTicketKey>{row.card.key}</MwTicketKey>
                    <MwTicketTitle>{row.card.title}</MwTicketTitle>
                    <MwTicketDetail>
                      <ServerCardMeta row={row} showsProject={showsProject} />
                      {formatShortDate(row.createdAt)}
                    </MwTicketDetail>
                  </MwTicketListItem>
                ))}
              </MwTicketList>
            </MwStack>
          </CollapsibleSection>
        )
      )
    })}
  </MwStack>
)
