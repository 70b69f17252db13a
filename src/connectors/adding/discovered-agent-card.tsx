import { SmallBadge } from '#design/indicators/badge.tsx'
import { Item, MwItemContent, MwItemDescription, MwItemTitle } from '#design/items/item.tsx'
import { MwRow } from '#design/layout/stacks.tsx'
import { Meta } from '#design/type/text.tsx'
import type { AgentCard } from '#modules/connector/data.ts'
import { counted } from '#src/lib/counted.ts'

/** What an external agent says about itself, before it is added. */
export const DiscoveredAgentCard = ({ card }: { readonly card: AgentCard }) => (
  <Item variant="outline" role="group" aria-label="Discovered agent">
    <MwItemContent>
      <MwItemTitle>
        {card.name}
        <SmallBadge variant="outline">A2A</SmallBadge>
        {card.version && <Meta>v{card.version}</Meta>}
      </MwItemTitle>
      {card.description && <MwItemDescription wrap>{card.description}</MwItemDescription>}
      <MwRow gap={1}>
        <Meta>{counted(card.skills.length, 'skill')}</Meta>
        {card.skills.map(({ id, name }) => (
          <SmallBadge key={id}>{name}</SmallBadge>
        ))}
      </MwRow>
    </MwItemContent>
  </Item>
)
