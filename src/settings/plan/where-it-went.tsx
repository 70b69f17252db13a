import { GroupedList, MwGroupedListCell, MwGroupedListRow } from '#design/grouped-list/grouped-list.tsx'
import { Meter, MwMeterIndicator, MwMeterTrack } from '#design/indicators/meter.tsx'
import { Item, ItemIcon, ItemText } from '#design/items/item.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { MwTabsList, MwTabsPanel, MwTabsTab, Tabs } from '#design/tabs/tabs.tsx'
import { Meta, Text } from '#design/type/text.tsx'
import { formatMicros } from '../billing/money.ts'
import type { UsageRow, UsageSplit } from './usage-splits.ts'

type WhereItWentProps = { readonly splits: readonly UsageSplit[]; readonly usedMicros: number }

/** What the used credits were spent on. */
export function WhereItWent({ splits, usedMicros }: WhereItWentProps) {
  const [first] = splits
  if (usedMicros <= 0 || !first)
    return (
      <MwStack gap={1}>
        <Text variant="title">Nothing used yet</Text>
        <Meta>When a bot answers or an app you host gets a visit, the cost shows here within a few minutes.</Meta>
      </MwStack>
    )
  return (
    <MwStack as="section" gap={3} aria-label="Where it went">
      <Text as="h2" variant="title">
        Where the {formatMicros(usedMicros)} went
      </Text>
      {splits.length === 1 ? (
        <UsageSplitTable split={first} usedMicros={usedMicros} />
      ) : (
        <Tabs defaultValue={first.id} gap={4}>
          <MwTabsList aria-label="Split by">
            {splits.map(({ id, label }) => (
              <MwTabsTab key={id} value={id}>
                {label}
              </MwTabsTab>
            ))}
          </MwTabsList>
          {splits.map(split => (
            <MwTabsPanel key={split.id} value={split.id}>
              <UsageSplitTable split={split} usedMicros={usedMicros} />
            </MwTabsPanel>
          ))}
        </Tabs>
      )}
    </MwStack>
  )
}

type UsageSplitTableProps = { readonly split: UsageSplit; readonly usedMicros: number }

export const UsageSplitTable = ({ split, usedMicros }: UsageSplitTableProps) => (
  <GroupedList columns={3} growColumn={1} narrowWidth="26rem" aria-label={split.label}>
    {split.rows.map(row => {
      const share = usedMicros > 0 ? Math.round((row.micros / usedMicros) * 100) : undefined
      const icon = iconOf(split, row)
      return (
        <MwGroupedListRow key={row.key} data-slot="plan-row">
          <Item>
            {icon && <ItemIcon name={icon} />}
            <ItemText title={row.label} wrap>
              {row.detail}
            </ItemText>
          </Item>
          <MwGroupedListCell hideWhenNarrow aria-hidden="true">
            {share !== undefined && (
              <Meter value={Math.min(share, 100)}>
                <MwMeterTrack>
                  <MwMeterIndicator />
                </MwMeterTrack>
              </Meter>
            )}
          </MwGroupedListCell>
          <MwGroupedListCell>{formatMicros(row.micros)}</MwGroupedListCell>
          <MwGroupedListCell>{share !== undefined && `${share}%`}</MwGroupedListCell>
        </MwGroupedListRow>
      )
    })}
  </GroupedList>
)

function iconOf({ id }: UsageSplit, { key }: UsageRow) {
  if (id === 'bots') return 'bot'
  if (id === 'projects') return key === 'outside' ? 'bot' : 'folder'
  return undefined
}
