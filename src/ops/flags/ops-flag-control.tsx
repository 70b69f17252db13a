import * as stylex from '@stylexjs/stylex'
import { useState } from 'react'
import { MwSliderControl, MwSliderIndicator, MwSliderThumb, MwSliderTrack, Slider } from '#design/choices/slider.tsx'
import { MwRow } from '#design/layout/stacks.tsx'
import { Text } from '#design/type/text.tsx'
import type { OpsFlag } from '#modules/ops/data.ts'
import { numberFlag } from '../console/ops-values.ts'
import { decisionGateway } from './flag-readings.ts'
import { FlagStepper } from './flag-stepper.tsx'
import { GatewayControl } from './gateway-control.tsx'

type OpsFlagControlProps = {
  readonly flag: Pick<OpsFlag, 'key'>
  readonly flags: readonly OpsFlag[]
  readonly onSetFlag: (key: string, value: OpsFlag['value']) => void
}

/** Changes a flag for everybody at once. It shows the stored value, also while a change is under way. */
export function OpsFlagControl({ flag: { key }, flags, onSetFlag }: OpsFlagControlProps) {
  if (key === 'health') return <RolloutSlider value={numberFlag(flags, key, 25)} onSetFlag={onSetFlag} />
  if (key !== 'decision-gateway') return <FlagStepper flagKey={key} flags={flags} onSetFlag={onSetFlag} />
  return (
    <GatewayControl
      label="Decision gateway"
      active={decisionGateway(flags)}
      names={{ vercel: 'vercel', cloudflare: 'cloudflare' }}
      onSetFlag={onSetFlag}
    />
  )
}

type RolloutSliderProps = Pick<OpsFlagControlProps, 'onSetFlag'> & { readonly value: number }

function RolloutSlider({ value, onSetFlag }: RolloutSliderProps) {
  const [dragged, setDragged] = useState<number>()
  const shown = dragged ?? value
  return (
    <MwRow gap={2} wrap={false} justify="end" data-agent-confirm="Changes how many servers see main health.">
      <Slider
        value={shown}
        step={5}
        className={stylex.props(styles.slider).className}
        onValueChange={next => setDragged(Number(next))}
        onValueCommit={next => {
          setDragged(undefined)
          onSetFlag('health', Number(next))
        }}
      >
        <MwSliderControl>
          <MwSliderTrack>
            <MwSliderIndicator />
            <MwSliderThumb aria-label="Health diagnostics rollout percentage" />
          </MwSliderTrack>
        </MwSliderControl>
      </Slider>
      <Text variant="code" className={stylex.props(styles.percent).className}>
        {shown}%
      </Text>
    </MwRow>
  )
}

const styles = stylex.create({
  slider: { width: '8rem' },
  percent: { minWidth: '4ch', textAlign: 'end' },
})
