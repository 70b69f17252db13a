import * as stylex from '@stylexjs/stylex'
import type { ReactNode } from 'react'
import { MwSelectContent, MwSelectItem, MwSelectTrigger, Select } from '#design/choices/select.tsx'
import { Field, MwFieldLabel } from '#design/fields/field.tsx'

/** The system's own choice. It is stored as the empty text. */
const DEFAULT = 'default'

type DeviceSelectProps = {
  readonly label: string
  readonly devices: readonly Pick<MediaDeviceInfo, 'deviceId' | 'label'>[]
  /** Empty for the system's own choice. */
  readonly value: string
  readonly onChange: (deviceId: string) => void
  /** What stands below the select. */
  readonly children?: ReactNode
}

export function DeviceSelect({ label, devices, value, onChange, children }: DeviceSelectProps) {
  const hasDefault = devices.some(({ deviceId }) => deviceId === DEFAULT)
  const choose = (chosen: unknown) => {
    if (typeof chosen === 'string') onChange(chosen === DEFAULT ? '' : chosen)
  }
  return (
    <Field {...stylex.props(styles.field)}>
      <MwFieldLabel>{label}</MwFieldLabel>
      <Select value={value || DEFAULT} placeholder="System default" onValueChange={choose}>
        <MwSelectTrigger />
        <MwSelectContent>
          {!hasDefault && <MwSelectItem value={DEFAULT}>System default</MwSelectItem>}
          {devices.map((device, index) => (
            <MwSelectItem key={device.deviceId} value={device.deviceId}>
              {device.label || `${label} ${index + 1}`}
            </MwSelectItem>
          ))}
        </MwSelectContent>
      </Select>
      {children}
    </Field>
  )
}

// The names of devices are long.
const styles = stylex.create({ field: { gridTemplateColumns: 'minmax(0, 1fr)' } })
