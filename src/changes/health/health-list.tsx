import * as stylex from '@stylexjs/stylex'
import { type ReactNode, useState } from 'react'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwStatusPillDot } from '#design/indicators/status-pill.tsx'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { FilterButtons } from '#src/forms/filter-buttons.tsx'
import type { TrailGroup } from '../trail/group-trail.ts'
import { PaneTitle } from '../trail/pane-state.tsx'
import { shortAge } from '../trail/trail-ages.ts'
import type { TrailEntry } from '../trail/trail-entry.ts'
import { TrailColumn, TrailRow, TrailRowButton, TrailSection, TrailSections } from '../trail/trail-list.tsx'
import type { GroupFilter } from './main-health.ts'

type HealthListProps = {
  readonly leading?: ReactNode
  readonly groups: readonly TrailGroup[]
  readonly shownId: string
  readonly hasPulses: boolean
  readonly entries: readonly TrailEntry[]
  readonly now: number
  readonly filter: GroupFilter
  readonly onFilter: (filter: GroupFilter) => void
  readonly onSelect: (groupId: string) => void
  readonly onOpenChange: (id: string) => void
}

const filters = [
  { id: 'all', label: 'All' },
  { id: 'attention', label: 'Needs attention' },
] as const
const dotTones = { danger: 'danger', warning: 'warning', healthy: 'active' } as const

export function HealthList(props: HealthListProps) {
  const { leading, groups, shownId, hasPulses, entries, now, filter, onFilter, onSelect, onOpenChange } = props
  const [areRunsOpen, setAreRunsOpen] = useState(true)
  const [areChangesOpen, setAreChangesOpen] = useState(true)
  return (
    <TrailColumn>
      <PaneTitle leading={leading} title="Main health" />
      <div {...stylex.props(styles.filters)}>
        <FilterButtons filters={filters} chosen={filter} onChoose={onFilter} />
      </div>
      <TrailSections aria-label="Main health groups and landed changes">
        <TrailSection
          label={hasPulses ? '30-minute runs' : 'Check health'}
          count={groups.length}
          open={areRunsOpen}
          onOpenChange={setAreRunsOpen}
          siblingsOpen={areChangesOpen && entries.length > 0}
          emptyLabel="No flagged runs"
        >
          {groups.map(({ id, tone, label, shortRow, ageLabel }) => (
            <TrailRow key={id}>
              <TrailRowButton
                mark={<MwStatusPillDot tone={dotTones[tone]} />}
                title={`${label} · ${shortRow}`}
                end={ageLabel}
                current={id === shownId}
                onClick={() => onSelect(id)}
              />
            </TrailRow>
          ))}
        </TrailSection>
        {entries.length > 0 && (
          <TrailSection
            label="Landed changes"
            count={entries.length}
            open={areChangesOpen}
            onOpenChange={setAreChangesOpen}
            siblingsOpen={areRunsOpen}
          >
            {entries.map(({ id, record }) => (
              <TrailRow key={id}>
                <TrailRowButton
                  mark={<MwIcon name="commit" size="small" />}
                  title={record.title}
                  end={shortAge(record.at, now)}
                  onClick={() => onOpenChange(id)}
                />
              </TrailRow>
            ))}
          </TrailSection>
        )}
      </TrailSections>
    </TrailColumn>
  )
}

const styles = stylex.create({ filters: { paddingBlockStart: spaceTokens.size2, paddingInline: spaceTokens.size2 } })
