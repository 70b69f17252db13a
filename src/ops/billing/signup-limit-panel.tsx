import type { ReactNode } from 'react'
import { SmallButton } from '#design/button/button.tsx'
import { MwStackTraceChart } from '#design/charts/chart.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { MutedText, Text } from '#design/type/text.tsx'
import type { OpsTelemetry } from '#modules/ops/telemetry.ts'
import type { OpsData } from '../console/ops-data.ts'
import type { OpsTarget } from '../console/ops-values.ts'
import { grouped, sumOf } from '../parts/ops-numbers.ts'
import { OpsEmpty } from '../parts/ops-panel.tsx'
import { ToneDot } from '../parts/tones.tsx'
import { FlagPanel } from './flag-panel.tsx'
import { hourOf, signupText } from './signup-figures.ts'

type SignupLimitPanelProps = {
  readonly hours: OpsTelemetry['signupHourly']
  readonly limit: number
  /** Somebody who is banned. */
  readonly flaggedUser: OpsData['users'][number] | undefined
  readonly control: ReactNode
  readonly onInspect: (target: OpsTarget) => void
}

export const SignupLimitPanel = ({ hours, limit, flaggedUser, control, onInspect }: SignupLimitPanelProps) => (
  <FlagPanel
    title="Signup abuse rate limit"
    subtitle="Hourly account creations over the last 24h against the anti-burst threshold"
    tag="Better Auth · signup-limit-per-hour"
    caption="Signup attempts · last 24h"
    value={grouped(sumOf(hours.map(({ count }) => count)))}
    explanation={signupText(hours, limit)}
    controlCaption="Hourly cap · signup-limit-per-hour"
    control={control}
  >
    {hours.length === 0 ? (
      <OpsEmpty
        title="No signup traffic in the last 24h"
        description="Hourly signup counters appear here as accounts are created."
      />
    ) : (
      <MwStackTraceChart
        kind="bar"
        size="small"
        label="Hourly account signups against limit"
        data={hours.map(({ hour, count }) => ({ hour: `${hourOf(hour)}h`, count }))}
        x="hour"
        series={[{ key: 'count', label: 'Signups', tone: 'success' }]}
        referenceLines={[{ axis: 'y', value: limit, label: `Limit ${limit}/hr`, tone: 'destructive' }]}
        yDomain={[0, Math.max(limit + 4, 14, ...hours.map(({ count }) => count + 2))]}
      />
    )}
    {flaggedUser && (
      <MwRow justify="between" gap={3}>
        <MwRow gap={2}>
          <ToneDot tone="warning" />
          <MwStack gap={0}>
            <Text variant="label">Banned account on record</Text>
            <MutedText>
              @{flaggedUser.handle}
              {flaggedUser.banReason && ` · ${flaggedUser.banReason}`}
            </MutedText>
          </MwStack>
        </MwRow>
        <SmallButton onClick={() => onInspect({ kind: 'user', id: flaggedUser.id })}>
          Inspect @{flaggedUser.handle} →
        </SmallButton>
      </MwRow>
    )}
  </FlagPanel>
)
