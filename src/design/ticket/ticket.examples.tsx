import { MwIcon } from '../icons/icon.tsx'
import { MwRow, MwStack } from '../layout/stacks.tsx'
import { MwTicketPriority, MwTicketStatus } from './ticket-marks.tsx'
import {
  MwTicketDetail,
  MwTicketKey,
  MwTicketLabel,
  MwTicketList,
  MwTicketListItem,
  MwTicketProperty,
  MwTicketTitle,
} from './ticket.tsx'

const STATUSES = ['queued', 'in-progress', 'for-review', 'done', 'canceled', 'blocked', 'none'] as const
const PRIORITIES = ['none', 'low', 'medium', 'high', 'urgent'] as const
const COLORS = ['blue', 'teal', 'green', 'amber', 'pink', 'neutral'] as const

export const examples = {
  marks: (
    <MwStack>
      <MwRow>
        {STATUSES.map(status => (
          <MwTicketStatus key={status} status={status} />
        ))}
      </MwRow>
      <MwRow>
        {PRIORITIES.map(priority => (
          <MwTicketPriority key={priority} priority={priority} />
        ))}
      </MwRow>
    </MwStack>
  ),
  labels: (
    <MwRow>
      {COLORS.map(color => (
        <MwTicketLabel key={color} color={color}>
          {color}
        </MwTicketLabel>
      ))}
      <MwTicketLabel size="small">Release</MwTicketLabel>
      <MwTicketLabel variant="dot">Release</MwTicketLabel>
    </MwRow>
  ),
  properties: (
    <MwStack align="start">
      <MwRow>
        <MwTicketProperty>
          <MwIcon name="calendar" />3 May
        </MwTicketProperty>
        <MwTicketProperty unset interactive render={<button />}>
          No date
        </MwTicketProperty>
        <MwTicketProperty interactive render={<button />} data-preview="hover">
          Hovered
        </MwTicketProperty>
        <MwTicketProperty interactive render={<button disabled />}>
          Disabled
        </MwTicketProperty>
        <MwTicketProperty size="small">Small</MwTicketProperty>
      </MwRow>
      <MwTicketProperty variant="row">A row</MwTicketProperty>
    </MwStack>
  ),
  list: (
    <MwTicketList>
      {STATUSES.map((status, index) => (
        <MwTicketListItem
          key={status}
          status={status}
          interactive={index > 0}
          render={index > 0 ? <button /> : undefined}
          {...(index === 2 && { 'data-preview': 'hover' })}
        >
          <MwTicketKey>HL-{9 + index}</MwTicketKey>
          <MwTicketTitle>Let people leave a project, and say on its page who has left</MwTicketTitle>
          <MwTicketDetail>
            <MwTicketPriority priority="high" />3 May
          </MwTicketDetail>
        </MwTicketListItem>
      ))}
    </MwTicketList>
  ),
}
