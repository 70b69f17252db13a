import { useId, useState, type KeyboardEvent, type ReactNode } from 'react'
import { Button, SmallButton } from '#design/button/button.tsx'
import { HoldButton } from '#design/button/hold-button.tsx'
import { MwSegmentedControlItem, SegmentedControl } from '#design/choices/segmented-control.tsx'
import { MwSliderControl, MwSliderIndicator, MwSliderThumb, MwSliderTrack, Slider } from '#design/choices/slider.tsx'
import { MwSwitchThumb, Switch } from '#design/choices/switch.tsx'
import { MwFieldDescription, MwFieldLabel } from '#design/fields/field.tsx'
import {
  MwSettingRowControl,
  MwSettingRowDescription,
  MwSettingRowLabel,
  SettingRow,
} from '#design/fields/setting-row.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { KeyboardKey } from '#design/type/keyboard-key.tsx'
import { Meta, Text } from '#design/type/text.tsx'
import type { TextPlace } from '#src/host/drafts/drafts.ts'
import { AutosaveField, AutosaveFieldError, AutosaveFieldInput } from '../autosave-field.tsx'
import { UNSAVED_TEXT } from '../use-edit.ts'

// The rows of all settings pages. Links and the settings' search land on a row by its `id`. What is saved belongs to the
// page, which gives it back; a row keeps only what is on its way.

type RowProps = { readonly id: string; readonly label: string; readonly hint?: string }

type TextFieldProps = RowProps & {
  readonly placeholder?: string
  readonly max?: number
  readonly value: string
  /** There a text that isn't saved outlasts the page. */
  readonly place?: TextPlace
  /** An emptied field goes back to its value. */
  readonly required?: boolean
  /** Gets the text without blanks around it, when the field is left. Gives false when it couldn't be saved. */
  readonly onSave: (text: string) => unknown
}

export const SettingsTextField = (props: TextFieldProps) => {
  const { id, label, hint, placeholder, max, value, place, required, onSave } = props
  const save = async (text: string) => {
    if ((await onSave(text)) === false) throw new Error(UNSAVED_TEXT)
  }
  return (
    <AutosaveField key={place} data-setting={id} value={value} place={place} required={required} onSave={save}>
      <MwFieldLabel>{label}</MwFieldLabel>
      <AutosaveFieldInput id={id} placeholder={placeholder} maxLength={max} />
      {hint && <MwFieldDescription>{hint}</MwFieldDescription>}
      <AutosaveFieldError />
    </AutosaveField>
  )
}

type SliderRowProps = Omit<RowProps, 'hint'> & {
  readonly value: number
  readonly min: number
  readonly max: number
  readonly step: number
  readonly format: (value: number) => string
  /** Gets the value when the slider is let go. */
  readonly onCommit: (value: number) => unknown
  /** What stands below the slider. */
  readonly children?: ReactNode
}

export function SettingsSliderRow(props: SliderRowProps) {
  const { id, label, value, min, max, step, format, onCommit, children } = props
  const [shown, setShown] = useFollowing(value)
  return (
    <MwStack data-setting={id} data-follow-ignore="" gap={0}>
      <MwRow justify="between" gap={2}>
        <Text>{label}</Text>
        <Meta>{format(shown)}</Meta>
      </MwRow>
      <Slider
        value={shown}
        min={min}
        max={max}
        step={step}
        onValueChange={next => setShown(Number(next))}
        onValueCommit={next => onCommit(Number(next))}
      >
        <MwSliderControl>
          <MwSliderTrack>
            <MwSliderIndicator />
            <MwSliderThumb aria-label={label} />
          </MwSliderTrack>
        </MwSliderControl>
      </Slider>
      {children}
    </MwStack>
  )
}

type ShortcutRowProps = RowProps & {
  /** Each as it is shown. */
  readonly keys: readonly string[]
  /** Why the keys that were pressed aren't taken. */
  readonly refusal?: string
  readonly onKeyDown?: (event: KeyboardEvent) => void
  readonly onKeyUp?: (event: KeyboardEvent) => void
}

/** Listens for keys while its button has the focus. */
export function SettingsShortcutRow({ id, label, hint, keys, refusal, onKeyDown, onKeyUp }: ShortcutRowProps) {
  const [isListening, setListening] = useState(false)
  return (
    <SettingRow data-setting={id} data-follow-ignore="">
      <MwSettingRowLabel id={`${id}-label`} onClick={() => document.getElementById(id)?.focus()}>
        {label}
      </MwSettingRowLabel>
      {(refusal ?? hint) && (
        <MwSettingRowDescription role={refusal && 'alert'}>{refusal ?? hint}</MwSettingRowDescription>
      )}
      <MwSettingRowControl kind="value" short>
        <SmallButton
          id={id}
          aria-labelledby={`${id}-label ${id}`}
          aria-pressed={isListening}
          onFocus={() => setListening(true)}
          onBlur={() => setListening(false)}
          onKeyDown={onKeyDown}
          onKeyUp={onKeyUp}
        >
          {isListening && 'Press keys…'}
          {!isListening && (keys.length > 0 ? keys.map(key => <KeyboardKey key={key}>{key}</KeyboardKey>) : 'None')}
        </SmallButton>
      </MwSettingRowControl>
    </SettingRow>
  )
}

type ActionRowProps = RowProps & {
  /** On the button. */
  readonly action: string
  readonly destructive?: boolean
  readonly onClick: () => unknown
}

export const SettingsActionRow = ({ id, label, hint, action, destructive = false, onClick }: ActionRowProps) => (
  <SettingsRow id={id} label={label} hint={hint}>
    <Button
      size="small"
      variant={destructive ? 'destructive' : 'outline'}
      data-agent-confirm={destructive ? "This can't be undone." : undefined}
      onClick={() => onClick()}
    >
      {action}
    </Button>
  </SettingsRow>
)

type HoldRowProps = RowProps & { readonly action: string; readonly onHold: () => void }

export const SettingsHoldRow = ({ id, label, hint, action, onHold }: HoldRowProps) => (
  <SettingsRow id={id} label={label} hint={hint}>
    <HoldButton type="button" size="small" variant="destructive" onHold={onHold}>
      {action}
    </HoldButton>
  </SettingsRow>
)

type ChoiceRowProps<Value extends string> = RowProps & {
  readonly value: Value
  readonly options: readonly { readonly value: Value; readonly label: string }[]
  readonly onValueChange: (value: Value) => unknown
}

export const SettingsChoiceRow = <Value extends string>(props: ChoiceRowProps<Value>) => {
  const { id, label, hint, value, options, onValueChange } = props
  const choose = (next: unknown) => {
    const option = options.find(known => known.value === next)
    if (option) onValueChange(option.value)
  }
  return (
    <SettingsRow id={id} label={label} hint={hint}>
      <SegmentedControl aria-label={label} followHover value={value} onValueChange={choose}>
        {options.map(option => (
          <MwSegmentedControlItem key={option.value} value={option.value}>
            {option.label}
          </MwSegmentedControlItem>
        ))}
      </SegmentedControl>
    </SettingsRow>
  )
}

type SwitchRowProps = Omit<RowProps, 'id'> & {
  readonly id?: string
  readonly checked: boolean
  readonly onCheckedChange: (checked: boolean) => unknown
}

export function SettingsSwitchRow({ id, label, hint, checked, onCheckedChange }: SwitchRowProps) {
  const own = useId()
  const switchId = id ?? own
  return (
    <SettingRow data-setting={switchId} data-follow-ignore="">
      <MwSettingRowLabel>{label}</MwSettingRowLabel>
      {hint && <MwSettingRowDescription>{hint}</MwSettingRowDescription>}
      <MwSettingRowControl>
        <Switch id={switchId} checked={checked} onCheckedChange={next => onCheckedChange(next)}>
          <MwSwitchThumb />
        </Switch>
      </MwSettingRowControl>
    </SettingRow>
  )
}

type PlainRowProps = Partial<Omit<RowProps, 'label'>> & { readonly label: ReactNode; readonly children?: ReactNode }

/** A row with controls of its own, whose label does nothing when it is pressed. */
export const SettingsRow = ({ id, label, hint, children }: PlainRowProps) => (
  <SettingRow data-setting={id} data-follow-ignore="">
    <MwSettingRowLabel onClick={event => event.preventDefault()}>{label}</MwSettingRowLabel>
    {hint && <MwSettingRowDescription>{hint}</MwSettingRowDescription>}
    {children && <MwSettingRowControl short>{children}</MwSettingRowControl>}
  </SettingRow>
)

/** What is on its way, until the saved value changes. */
function useFollowing<Value>(saved: Value) {
  const [current, setCurrent] = useState({ saved, value: saved })
  if (current.saved !== saved) setCurrent({ saved, value: saved })
  return [current.value, (value: Value) => setCurrent({ saved, value })] as const
}
