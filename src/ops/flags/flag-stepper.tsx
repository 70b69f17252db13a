import type { OpsFlag } from '#modules/ops/data.ts'
import { opsFlagBounds } from '#modules/ops/flag-bounds.ts'
import { OpsStepper } from '../console/ops-stepper.tsx'
import { numberFlag } from '../console/ops-values.ts'
import { chargeGapShare, voiceCapHours } from './flag-readings.ts'

type FlagStepperProps = {
  readonly flagKey: string
  readonly flags: readonly OpsFlag[]
  /** Instead of the one that the flag has in the list of all. */
  readonly label?: string
  readonly onSetFlag: (key: string, value: number) => void
}

const kinds = new Map([
  ['voice-cap-hours', { label: 'Default voice cap hours', read: voiceCapHours, text: (value: number) => `${value}h` }],
  [
    'charge-gap-share',
    { label: 'Charge gap share ceiling', read: chargeGapShare, text: (value: number) => `±${value}%` },
  ],
])
const hourly = (flagKey: string) => ({
  label: `Set ${flagKey}`,
  read: (flags: readonly OpsFlag[]) => numberFlag(flags, flagKey, 10),
  text: (value: number) => (value === 0 ? 'Paused (0/hr)' : `${value}/hr`),
})

/** Changes a numeric flag for everybody, step by step. */
export function FlagStepper({ flagKey, flags, label, onSetFlag }: FlagStepperProps) {
  const kind = kinds.get(flagKey) ?? hourly(flagKey)
  return (
    <OpsStepper
      size="small"
      label={label ?? kind.label}
      {...opsFlagBounds(flagKey)}
      value={kind.read(flags)}
      formatValue={kind.text}
      data-agent-confirm={`Changes the flag ${flagKey} for the whole service.`}
      onValueChange={value => onSetFlag(flagKey, value)}
    />
  )
}
