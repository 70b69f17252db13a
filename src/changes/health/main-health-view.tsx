import * as stylex from '@stylexjs/stylex'
import { type ReactNode, useMemo, useState } from 'react'
import { IconButton } from '#design/button/icon-button.tsx'
import { MwDiffStat } from '#design/code/diff.tsx'
import { MwShellScrollPane } from '#design/frame/shell-scroll.tsx'
import { MwSplitViewMain, MwSplitViewPane, SplitView } from '#design/frame/split-view.tsx'
import { Badge } from '#design/indicators/badge.tsx'
import { MwStatusPillDot, MwStatusPillText, StatusPill } from '#design/indicators/status-pill.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { LoadFailedInline } from '#design/states/load-failed.tsx'
import { dimensionTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { Meta, PageTitle, Text } from '#design/type/text.tsx'
import { useOpenedItem } from '#src/agent/following/opened-items.ts'
import { useNow } from '#src/backend/clocks.ts'
import { groupTrail, type PulseRow, type TrailGroup } from '../trail/group-trail.ts'
import { pulseStaleness } from '../trail/trail-ages.ts'
import type { TrailEntry } from '../trail/trail-entry.ts'
import { crumbStyles, type HeaderAction, TrailHeader } from '../trail/trail-header.tsx'
import { useListPane } from '../trail/use-list-pane.ts'
import { HealthDetails } from './health-details.tsx'
import { HealthList } from './health-list.tsx'
import { IncidentCards } from './incident-cards.tsx'
import { LandedCards } from './landed-cards.tsx'
import { type GroupFilter, type OpenIncident, shownGroups } from './main-health.ts'

type MainHealthViewProps = {
  readonly entries: readonly TrailEntry[]
  readonly pulses: readonly PulseRow[]
  readonly incidents: readonly OpenIncident[]
  readonly projectCount?: number
  /** Something that isn't there yet, or couldn't be read. Until it is, nobody can say that main is healthy. */
  readonly missing?: 'loading' | 'failed' | undefined
  readonly onRetry?: () => void
  readonly leading?: ReactNode
  readonly trailing?: ReactNode
  readonly busy?: boolean
  readonly watchBotName?: string | undefined
  readonly onOpenSidechat?: (() => void) | undefined
  readonly onAddWatchBot?: (() => void) | undefined
  readonly addingWatchBot?: boolean
  readonly onResolveIncident?: ((id: string) => void) | undefined
  readonly onRefresh: () => void
  readonly onOpenChange: (id: string) => void
}

const pillTones = { danger: 'danger', warning: 'warning', healthy: 'active' } as const
const badgeTones = { danger: 'destructive', warning: 'warning', healthy: 'success' } as const

export function MainHealthView(props: MainHealthViewProps) {
  const { entries, pulses, incidents, projectCount = 1, missing, leading, trailing, onOpenChange } = props
  const now = useNow(30_000)
  const groups = useMemo(() => groupTrail(entries, now, projectCount, pulses), [entries, now, projectCount, pulses])
  const [filter, setFilter] = useState<GroupFilter>('all')
  const [selectedId, setSelectedId] = useOpenedItem('health')
  const list = useListPane(selectedId)
  const { passing, shown } = shownGroups(groups, filter, selectedId)
  if (!shown) return null
  const heartbeat = pulseStaleness(pulses, now)
  const status = missing && shown.tone === 'healthy' ? undefined : shown.statusText

  return (
    <SplitView surface="pane">
      {list.isOpen && (
        <MwSplitViewPane ref={list.ref}>
          <HealthList
            {...{ leading, entries, now, filter, onOpenChange }}
            groups={passing}
            shownId={shown.id}
            hasPulses={pulses.length > 0}
            onFilter={setFilter}
            onSelect={id => {
              list.onChosen()
              setSelectedId(id)
            }}
          />
        </MwSplitViewPane>
      )}
      <MwSplitViewMain {...stylex.props(styles.main, list.isOpen && styles.besideList)}>
        <TrailHeader
          start={
            <>
              {!list.isOpen && leading}
              <IconButton
                icon="sidebar"
                aria-label="Main health list"
                title="Main health list"
                aria-pressed={list.isOpen}
                onClick={list.toggle}
              />
            </>
          }
          crumb={<Crumb group={shown} isKnown={status !== undefined} />}
          status={
            status && (
              <StatusPill>
                <MwStatusPillDot tone={pillTones[shown.tone]} />
                <MwStatusPillText>{status}</MwStatusPillText>
              </StatusPill>
            )
          }
          actions={headerActions(props)}
          trailing={trailing}
        />
        <MwShellScrollPane aria-label="Main health" {...stylex.props(styles.scroll)}>
          <div {...stylex.props(styles.columns)}>
            <MwStack gap={6} {...stylex.props(styles.story)}>
              <MwStack gap={2}>
                <PageTitle>{shown.headline}</PageTitle>
                <MwRow gap={2}>
                  {status && <Badge variant={badgeTones[shown.tone]}>{status}</Badge>}
                  {heartbeat.stale && <Badge variant="warning">Heartbeat overdue · {heartbeat.ageMinutes}m</Badge>}
                  <Meta>{shown.submeta}</Meta>
                </MwRow>
                {missing === 'failed' && props.onRetry && (
                  <LoadFailedInline what="all of main health" onRetry={props.onRetry} />
                )}
              </MwStack>
              {incidents.length > 0 && (
                <IncidentCards incidents={incidents} now={now} onResolve={props.onResolveIncident} />
              )}
              <LandedCards
                entries={shown.entries}
                now={now}
                projectCount={projectCount}
                isComplete={!missing}
                onOpenChange={onOpenChange}
              />
            </MwStack>
            <HealthDetails group={shown} status={status} heartbeat={heartbeat} projectCount={projectCount} />
          </div>
        </MwShellScrollPane>
      </MwSplitViewMain>
    </SplitView>
  )
}

const Crumb = ({ group, isKnown }: { readonly group: TrailGroup; readonly isKnown: boolean }) => (
  <>
    <MwStatusPillDot tone={isKnown ? pillTones[group.tone] : 'neutral'} />
    <Text {...stylex.props(crumbStyles.fixed)}>{group.label} ›</Text>
    <Text variant="title" title={group.headline} {...stylex.props(crumbStyles.title)}>
      {group.headline}
    </Text>
    {group.totalAdditions + group.totalDeletions > 0 && (
      <span {...stylex.props(crumbStyles.counts)}>
        <MwDiffStat additions={group.totalAdditions} deletions={group.totalDeletions} />
      </span>
    )}
  </>
)

function headerActions(props: MainHealthViewProps): HeaderAction[] {
  const { watchBotName, onOpenSidechat, onAddWatchBot, addingWatchBot = false, busy = false, onRefresh } = props
  const refresh: HeaderAction = {
    key: 'refresh',
    label: busy ? 'Refreshing…' : 'Refresh',
    icon: 'rotate',
    onClick: onRefresh,
    disabled: busy,
    variant: 'secondary',
    primary: true,
  }
  if (onOpenSidechat) {
    const label = watchBotName ? `Chat with ${watchBotName}` : 'SRE sidechat'
    return [{ key: 'chat', label, icon: 'message', onClick: onOpenSidechat }, refresh]
  }
  if (!onAddWatchBot) return [refresh]
  const label = addingWatchBot ? 'Adding SRE…' : 'Add SRE'
  return [{ key: 'add', label, icon: 'bot', onClick: onAddWatchBot, disabled: addingWatchBot }, refresh]
}

const styles = stylex.create({
  main: { display: 'flex', flexDirection: 'column', overflow: 'hidden' },
  besideList: { display: { default: 'flex', '@media (max-width: 48rem)': 'none' } },
  scroll: { borderRadius: 0 },
  columns: {
    alignItems: 'start',
    display: 'flex',
    flexWrap: 'wrap',
    gap: spaceTokens.size8,
    padding: spaceTokens.size4,
  },
  story: { flexBasis: dimensionTokens.widthPopover, flexGrow: 3 },
})
