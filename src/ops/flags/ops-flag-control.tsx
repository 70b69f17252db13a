import * as stylex from '@stylexjs/stylex'
import { MwSegmentedControlItem, SegmentedControl } from '#design/choices/segmented-control.tsx'
import { MwSliderControl, MwSliderIndicator, MwSliderThumb, MwSliderTrack, Slider } from '#design/choices/slider.tsx'
import { MwRow } from '#design/layout/stacks.tsx'
import { Text } from '#design/type/text.tsx'
import type { OpsFlag } from '#modules/ops/data.ts'
import { opsFlagBounds } from '#modules/ops/flag-bounds.ts'
import { OpsStepper } from '../console/ops-stepper.tsx'
import { numberFlag, stringFlag } from '../console/ops-values.ts'

type OpsFlagControlProps = {
  readonly flag: Pick<OpsFlag, 'key'>
  readonly flags: readonly OpsFlag[]
  readonly onSetFlag: (key: string, value: OpsFlag['value']) => void
}

const GATEWAYS = ['vercel', 'cloudflare']

const steppers = new Map([
  ['voice-cap-hours', { label: 'Default voice cap hours', fallback: 50, text: (value: number) => `${value}h` }],
  ['charge-gap-share', { label: 'Charge gap share ceiling', fallback: 5, text: (value: number) => `±${value}%` }],
])
const hourlyText = (value: number) => (value === 0 ? 'Paused (0/hr)' : `${value}/hr`)

/** Changes a flag for everybody at once. It shows the stored value, also while a change is under way. */
export function OpsFlagControl({ flag: { key }, flags, onSetFlag }: OpsFlagControlProps) {
  const confirm = `Changes the flag ${key} for the whole service.`
  if (key === 'health') return <RolloutSlider value={numberFlag(flags, key, 25)} {...{ confirm, onSetFlag }} />
  if (key === 'decision-gateway') {
    return (
      <SegmentedControl
        aria-label="Decision gateway"
        value={stringFlag(flags, key, 'vercel')}
        onValueChange={value => {
          if (value && GATEWAYS.includes(value)) onSetFlag(key, value)
        }}
      >
        {GATEWAYS.map(gateway => (
          <MwSegmentedControlItem key={gateway} value={gateway} data-agent-confirm={confirm}>
            {gateway}
          </MwSegmentedControlItem>
        ))}
      </SegmentedControl>
    )
  }
  const { label, fallback, text } = steppers.get(key) ?? { label: `Set ${key}`, fallback: 10, text: hourlyText }
  return (
    <OpsStepper
      size="small"
      label={label}
      {...opsFlagBounds(key)}
      value={numberFlag(flags, key, fallback)}
      formatValue={text}
      data-agent-confirm={confirm}
      onValueChange={value => onSetFlag(key, value)}
    />
  )
}

type RolloutSliderProps = Pick<OpsFlagControlProps, 'onSetFlag'> & { readonly value: number; readonly confirm: string }

const RolloutSlider = ({ value, confirm, onSetFlag }: RolloutSliderProps) => (
  <MwRow gap={2} wrap={false}>
    <Slider
      key={value}
      defaultValue={value}
      step={5}
      className={stylex.props(styles.slider).className}
      onValueCommit={next => onSetFlag('health', Number(next))}
    >
      <MwSliderControl>
        <MwSliderTrack>
          <MwSliderIndicator />
          <MwSliderThumb aria-label="Health diagnostics rollout percentage" data-agent-confirm={confirm} />
        </MwSliderTrack>
      </MwSliderControl>
    </Slider>
    <Text variant="code">{value}%</Text>
  </MwRow>
)

const styles = stylex.create({ slider: { width: '8rem' } })
