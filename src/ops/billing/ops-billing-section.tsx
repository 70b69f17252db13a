import { MwStack } from '#design/layout/stacks.tsx'
import type { OpsSectionProps } from '../console/ops-section-body.tsx'
import { chargeGapShare, hourlySignupLimit, voiceCapHours } from '../flags/flag-readings.ts'
import { FlagStepper } from '../flags/flag-stepper.tsx'
import { BillingReconciliationPanel } from './billing-reconciliation-panel.tsx'
import { SignupLimitPanel } from './signup-limit-panel.tsx'
import { VoiceQuotaPanel } from './voice-quota-panel.tsx'

type OpsBillingSectionProps = Pick<OpsSectionProps, 'data' | 'onSetFlag' | 'onInspect'>

/** Money and abuse, each with the flag that bounds it. */
export function OpsBillingSection({ data, onSetFlag, onInspect }: OpsBillingSectionProps) {
  const { flags, telemetry, users } = data
  const stepper = (flagKey: string, label?: string) => (
    <FlagStepper flagKey={flagKey} label={label} flags={flags} onSetFlag={onSetFlag} />
  )
  return (
    <MwStack gap={4}>
      <BillingReconciliationPanel
        entries={telemetry.billingDrift}
        ceiling={chargeGapShare(flags)}
        control={stepper('charge-gap-share')}
      />
      <VoiceQuotaPanel
        servers={telemetry.voiceServers}
        defaultCap={voiceCapHours(flags)}
        control={stepper('voice-cap-hours')}
        onInspect={onInspect}
      />
      <SignupLimitPanel
        hours={telemetry.signupHourly}
        limit={hourlySignupLimit(flags)}
        flaggedUser={users.find(({ status }) => status === 'banned')}
        control={stepper('signup-limit-per-hour', 'Hourly signup limit')}
        onInspect={onInspect}
      />
    </MwStack>
  )
}
