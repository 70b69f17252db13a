import { MwStack } from '#design/layout/stacks.tsx'
import { MwTableBody, MwTableCell, MwTableHead, MwTableRow, Table, TableHeadings } from '#design/table/table.tsx'
import { MwHeading } from '#design/type/heading.tsx'
import { MutedText } from '#design/type/text.tsx'
import type { OpsTelemetry } from '#modules/ops/telemetry.ts'
import { OpsMeter } from '../parts/ops-meter.tsx'
import { grouped, shareOf } from '../parts/ops-numbers.ts'
import { OpsEmpty, OpsPanel } from '../parts/ops-panel.tsx'

type TopReferrersProps = Pick<OpsTelemetry['growth'], 'marketing' | 'surfaces'> & { readonly windowDays: number }

/** Where people come from, and what they use. */
export const TopReferrers = ({ marketing, surfaces, windowDays }: TopReferrersProps) => (
  <OpsPanel
    title="Top referrers"
    subtitle={marketing?.configured ? `PostHog · last ${windowDays}d` : 'PostHog not configured'}
  >
    <Referrers marketing={marketing} windowDays={windowDays} />
    <MwStack gap={0}>
      <MwHeading level="h3">Active client surfaces</MwHeading>
      <MutedText>Messages · last {windowDays}d</MutedText>
    </MwStack>
    {surfaces.length === 0 ? (
      <OpsEmpty
        title="No active sessions recorded"
        description="Desktop, web, and mobile session mix appears here once users sign in."
      />
    ) : (
      <SurfacesTable surfaces={surfaces} />
    )}
  </OpsPanel>
)

function Referrers({ marketing, windowDays }: Omit<TopReferrersProps, 'surfaces'>) {
  if (!marketing?.configured) {
    return (
      <OpsEmpty
        title="PostHog Query API not configured"
        description="Set POSTHOG_READ_KEY and POSTHOG_PROJECT_ID to pull marketing referrers."
      />
    )
  }
  const { referrers } = marketing
  if (referrers.length === 0) {
    return (
      <OpsEmpty
        title="No referrers recorded"
        description={`Referring domains from the last ${windowDays}d appear here once traffic arrives.`}
      />
    )
  }
  const most = Math.max(...referrers.map(({ visitors }) => visitors))
  return referrers.map(({ referrer, visitors, sharePct }) => (
    <OpsMeter
      key={referrer}
      label={referrer}
      value={shareOf(visitors, most)}
      text={`${grouped(visitors)} visitors · ${sharePct}%`}
    />
  ))
}

const SurfacesTable = ({ surfaces }: Pick<TopReferrersProps, 'surfaces'>) => (
  <Table flush striped={false} aria-label="Active client surfaces">
    <TableHeadings>
      <MwTableHead>Surface</MwTableHead>
      <MwTableHead numeric>Accounts</MwTableHead>
      <MwTableHead numeric>Messages</MwTableHead>
      <MwTableHead numeric>Share</MwTableHead>
    </TableHeadings>
    <MwTableBody>
      {surfaces.map(({ source, accounts, messages, sharePct }) => (
        <MwTableRow key={source}>
          <MwTableCell>{source}</MwTableCell>
          <MwTableCell numeric>{grouped(accounts)}</MwTableCell>
          <MwTableCell numeric>{grouped(messages)}</MwTableCell>
          <MwTableCell numeric>{sharePct}%</MwTableCell>
        </MwTableRow>
      ))}
    </MwTableBody>
  </Table>
)
