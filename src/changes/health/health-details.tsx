import * as stylex from '@stylexjs/stylex'
import { MwDiffStat } from '#design/code/diff.tsx'
import { MwRow } from '#design/layout/stacks.tsx'
import { colorTokens } from '#design/tokens/tokens.stylex.ts'
import { Text } from '#design/type/text.tsx'
import { counted } from '#src/lib/counted.ts'
import type { PulseRow, TrailGroup } from '../trail/group-trail.ts'
import { Detail, Details } from '../trail/detail.tsx'
import type { pulseStaleness } from '../trail/trail-ages.ts'

type HealthDetailsProps = {
  readonly group: TrailGroup
  /** Nothing while it can't be said. */
  readonly status: string | undefined
  readonly heartbeat: ReturnType<typeof pulseStaleness>
  readonly projectCount: number
}

export const HealthDetails = ({ group, status, heartbeat, projectCount }: HealthDetailsProps) => (
  <Details label="Main health details">
    {status && (
      <Detail label="Main status">
        <Text className={tones[group.tone]}>{status}</Text>
      </Detail>
    )}
    {group.pulse && <GoldenSignals pulse={group.pulse} />}
    {heartbeat.stale && (
      <Detail label="Heartbeat">
        <Text className={tones.warning}>No pulse recorded in {heartbeat.ageMinutes}m</Text>
      </Detail>
    )}
    <Detail label="Projects watched">
      <Text>{counted(projectCount, 'active project')}</Text>
    </Detail>
    {group.entries.length > 0 && (
      <Detail label="Changes in view">
        <MwRow gap={2}>
          <Text>{counted(group.entries.length, 'change')}</Text>
          {group.totalAdditions + group.totalDeletions > 0 && (
            <MwDiffStat additions={group.totalAdditions} deletions={group.totalDeletions} />
          )}
        </MwRow>
      </Detail>
    )}
  </Details>
)

function GoldenSignals({ pulse }: { readonly pulse: PulseRow }) {
  const { passedChecks, failedChecks, workerErrors = 0, clientErrors = 0, p95LatencyMs, deployLagMinutes = 0 } = pulse
  return (
    <Detail label="Golden signals">
      <Text>
        Probes: {passedChecks} passed · {failedChecks} failed
      </Text>
      <Text className={workerErrors + clientErrors > 0 ? tones.danger : undefined}>
        Worker 5xx: {workerErrors} · Client errors: {clientErrors}
      </Text>
      {p95LatencyMs !== undefined && <Text>p95 latency: {p95LatencyMs}ms</Text>}
      {deployLagMinutes > 0 && <Text className={tones.warning}>Deploy lag: {deployLagMinutes}m behind main</Text>}
    </Detail>
  )
}

const styles = stylex.create({
  danger: { color: colorTokens.textDestructive },
  warning: { color: colorTokens.textWarning },
  healthy: { color: colorTokens.textSuccess },
})
const tones = {
  danger: stylex.props(styles.danger).className,
  warning: stylex.props(styles.warning).className,
  healthy: stylex.props(styles.healthy).className,
}
