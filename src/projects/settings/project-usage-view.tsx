import {
  GroupedList,
  MwGroupedListCell,
  MwGroupedListGroup,
  MwGroupedListGroupLabel,
  MwGroupedListRow,
} from '#design/grouped-list/grouped-list.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { MutedText, Text } from '#design/type/text.tsx'
import { formatShortDateYear } from '#src/lib/time/format-time.ts'
import type { ProjectModels } from '#src/models/settings/project-model-settings.tsx'
import type { UsageSummary } from '../data/project-usage.ts'

type ProjectUsageProps = {
  /** Absent while it is read. */
  readonly usage?: UsageSummary
  readonly models?: Pick<ProjectModels, 'options'>
}

/** What a project's bots have used. */
export function ProjectUsage({ usage, models }: ProjectUsageProps) {
  if (!usage) {
    return <MutedText role="status">Loading usage…</MutedText>
  }
  const { tokens, since, threads, models: usedModels } = usage
  if (tokens === 0) {
    return <MutedText>Nothing counted yet. Use shows here from the next bot reply in this project.</MutedText>
  }
  const named = usedModels.map(model => ({ ...model, name: modelName(model.id, models?.options) }))
  return (
    <MwStack gap={4}>
      <Text as="p">
        <Text variant="title">{compactNumber.format(tokens)}</Text> tokens used by this project’s bots, counted since{' '}
        {formatShortDateYear(since)}.
      </Text>
      <GroupedList columns={2} aria-label="Use by thread and by model">
        <UsedGroup label="By thread" rows={threads} />
        <UsedGroup label="By model" rows={named} />
      </GroupedList>
    </MwStack>
  )
}

const UsedGroup = ({ label, rows }: { readonly label: string; readonly rows: UsageSummary['threads'] }) => (
  <MwGroupedListGroup aria-label={label}>
    <MwGroupedListGroupLabel>{label}</MwGroupedListGroupLabel>
    {rows.map(({ id, name, turns, tokens }) => (
      <MwGroupedListRow key={id}>
        {name}
        <MwGroupedListCell>{turns === 1 ? '1 reply' : `${compactNumber.format(turns)} replies`}</MwGroupedListCell>
        <MwGroupedListCell>{compactNumber.format(tokens)}</MwGroupedListCell>
      </MwGroupedListRow>
    ))}
  </MwGroupedListGroup>
)

export const compactNumber = new Intl.NumberFormat('en', { notation: 'compact', maximumFractionDigits: 1 })

function modelName(id: string, options: ProjectModels['options'] = []): string {
  if (id === 'default') return 'Automatic'
  return options.find(option => option.id === id)?.name ?? id.slice(id.lastIndexOf('/') + 1)
}
