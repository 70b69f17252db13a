import * as stylex from '@stylexjs/stylex'
import { onItemKey } from '#design/items/item-keys.ts'
import { MwStack } from '#design/layout/stacks.tsx'
import { MwTicketStatus } from '#design/ticket/ticket-marks.tsx'
import { MwTicketDetail, MwTicketKey, MwTicketList, MwTicketListItem, MwTicketTitle } from '#design/ticket/ticket.tsx'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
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
            <MwStack paddingInline={3} paddingBlock={2} {...stylex.props(styles.container)}>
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
                    <MwTicketTitle {...stylex.props(styles.title)}>{row.card.title}</MwTicketTitle>
                    <MwTicketDetail {...stylex.props(styles.detail)}>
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

const NARROW = '@container (max-width: 40rem)'

const styles = stylex.create({
  container: { containerType: 'inline-size' },
  // Beside the details there would be room for a few letters.
  title: { gridColumn: { default: null, [NARROW]: '3 / -1' } },
  detail: {
    gridColumn: { default: null, [NARROW]: '3 / -1' },
    justifySelf: { default: null, [NARROW]: 'start' },
    paddingInlineStart: { default: null, [NARROW]: 0 },
    paddingBlockEnd: { default: null, [NARROW]: spaceTokens.size1 },
  },
})
