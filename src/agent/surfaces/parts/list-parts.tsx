import * as stylex from '@stylexjs/stylex'
import type { ReactNode } from 'react'
import { isRecord } from '#core/json-schema.ts'
import { Facts, MwFactsLabel, MwFactsRow, MwFactsValue } from '#design/facts/facts.tsx'
import { MwFactsCopyValue } from '#design/facts/facts-copy-value.tsx'
import type { TicketStatus } from '#design/ticket/ticket-marks.tsx'
import { MwTicketDetail, MwTicketKey, MwTicketList, MwTicketListItem, MwTicketTitle } from '#design/ticket/ticket.tsx'
import {
  MwTimelineDescription,
  MwTimelineItem,
  MwTimelineTime,
  MwTimelineTitle,
  Timeline,
} from '#design/timeline/timeline.tsx'
import { Meta, Text } from '#design/type/text.tsx'
import { oneOf, textOf } from '../bindings.ts'
import type { PartRenderer, SurfaceContext } from '../surface-context.ts'
import { listPart } from './list-part.tsx'
import { goalResults, serviceStatuses, StatusRow, StatusRows, stepStates } from './status-rows.tsx'
import { tablePart } from './table-part.tsx'
import { TONES } from './tones.ts'

export const listParts = (surface: SurfaceContext) => {
  const { string } = surface
  const records = (value: unknown, base: string) => surface.rows(value, base).filter(isRecord)
  return {
    Facts: ({ items, variant }, base) => (
      <Facts variant={oneOf(variant, ['plain', 'striped'], 'leaders')}>
        {records(items, base).map(({ label, value, code, copy }, index) => {
          const text = string(value, base) ?? ''
          return (
            <MwFactsRow key={index}>
              <MwFactsLabel>{textOf(label)}</MwFactsLabel>
              <MwFactsValue code={code === true}>
                {text}
                {copy === true && <MwFactsCopyValue value={text} label={`Copy ${textOf(label)}`} />}
              </MwFactsValue>
            </MwFactsRow>
          )
        })}
      </Facts>
    ),
    StatusList: ({ label, items }, base) => (
      <StatusRows label={string(label, base)}>
        {records(items, base).map(({ name, code, status, statusLabel, detail }, index) => (
          <StatusRow
            key={index}
            attribute="data-status"
            statuses={serviceStatuses}
            status={textOf(status)}
            statusLabel={textOf(statusLabel)}
          >
            <Text variant={code === true ? 'code' : 'body'} className={oneLine}>
              {textOf(name)}
            </Text>
            <Detail isCut>{textOf(detail)}</Detail>
          </StatusRow>
        ))}
      </StatusRows>
    ),
    Timeline: ({ label, items }, base) => (
      <Timeline aria-label={string(label, base)}>
        {records(items, base).map(({ title, time, dateTime, description, tone }, index) => (
          <MwTimelineItem key={index} tone={oneOf(tone, TONES, 'neutral')}>
            <MwTimelineTitle>{textOf(title)}</MwTimelineTitle>
            {time !== undefined && <MwTimelineTime dateTime={textOf(dateTime)}>{textOf(time)}</MwTimelineTime>}
            {description !== undefined && <MwTimelineDescription>{textOf(description)}</MwTimelineDescription>}
          </MwTimelineItem>
        ))}
      </Timeline>
    ),
    List: listPart(surface),
    GoalCheck: ({ label, items }, base) => (
      <StatusRows label={string(label, base)}>
        {records(items, base).map(({ goal, evidence, result, resultLabel }, index) => (
          <StatusRow
            key={index}
            attribute="data-result"
            statuses={goalResults}
            status={textOf(result)}
            statusLabel={textOf(resultLabel)}
          >
            <Text>{textOf(goal)}</Text>
            <Detail>{textOf(evidence)}</Detail>
          </StatusRow>
        ))}
      </StatusRows>
    ),
    Plan: ({ label, items }, base) => (
      <StatusRows label={string(label, base)} ordered>
        {records(items, base).map(({ title, detail, state, stateLabel }, index) => (
          <StatusRow
            key={index}
            attribute="data-state"
            statuses={stepStates}
            status={textOf(state)}
            statusLabel={textOf(stateLabel)}
            isCurrent={state === 'working'}
            isMuted={state === 'done' || state === 'queued'}
          >
            <Text className={oneLine}>{textOf(title)}</Text>
            <Detail isCut>{textOf(detail)}</Detail>
          </StatusRow>
        ))}
      </StatusRows>
    ),
    TicketList: ({ label, items }, base) => (
      <MwTicketList aria-label={string(label, base)}>
        {records(items, base).map(({ key, title, status, detail }, index) => (
          // The list knows what to show for a status that it doesn't know.
          <MwTicketListItem key={textOf(key) ?? index} status={textOf(status) as TicketStatus}>
            <MwTicketKey>{textOf(key)}</MwTicketKey>
            <MwTicketTitle>{textOf(title)}</MwTicketTitle>
            {detail !== undefined && <MwTicketDetail>{textOf(detail)}</MwTicketDetail>}
          </MwTicketListItem>
        ))}
      </MwTicketList>
    ),
    Table: tablePart(surface),
  } satisfies Record<string, PartRenderer>
}

const Detail = ({ isCut = false, children }: { readonly isCut?: boolean; readonly children: ReactNode }) =>
  children !== undefined && <Meta className={isCut ? oneLine : undefined}>{children}</Meta>

const styles = stylex.create({
  oneLine: { overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' },
})
const { className: oneLine } = stylex.props(styles.oneLine)
