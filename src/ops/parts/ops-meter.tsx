import type { ComponentProps } from 'react'
import { Meter, MwMeterIndicator, MwMeterLabel, MwMeterTrack, MwMeterValue } from '#design/indicators/meter.tsx'

type OpsMeterProps = {
  readonly label: string
  /** In percent. */
  readonly value: number
  readonly text: string
  readonly tone?: ComponentProps<typeof MwMeterIndicator>['tone']
}

export const OpsMeter = ({ label, value, text, tone }: OpsMeterProps) => (
  <Meter value={value} format={() => text}>
    <MwMeterLabel>{label}</MwMeterLabel>
    <MwMeterValue />
    <MwMeterTrack>
      <MwMeterIndicator tone={tone} />
    </MwMeterTrack>
  </Meter>
)
