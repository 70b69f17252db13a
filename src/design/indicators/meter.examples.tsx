import type { ComponentProps } from 'react'
import { Meter, MwMeterIndicator, MwMeterLabel, MwMeterMark, MwMeterTrack, MwMeterValue } from './meter.tsx'

const credit = (value: number, tone?: ComponentProps<typeof MwMeterIndicator>['tone']) => (
  <Meter value={value}>
    <MwMeterLabel>Credit used</MwMeterLabel>
    <MwMeterValue />
    <MwMeterTrack>
      <MwMeterIndicator tone={tone} />
    </MwMeterTrack>
  </Meter>
)

export const examples = {
  plain: credit(30),
  warning: credit(88, 'warning'),
  destructive: credit(100, 'destructive'),
  'with a threshold': (
    <Meter value={45} aria-label="Microphone">
      <MwMeterTrack>
        <MwMeterIndicator data-active="" />
        <MwMeterMark style={{ insetInlineStart: '60%' }} />
      </MwMeterTrack>
    </Meter>
  ),
}
