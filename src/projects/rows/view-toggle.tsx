import { MwToggleGroup, Toggle } from '#design/choices/toggle.tsx'
import { type IconName, MwIcon } from '#design/icons/icon.tsx'

type ViewToggleProps<Value extends string> = {
  readonly label: string
  readonly value: Value
  readonly options: readonly { readonly value: Value; readonly label: string; readonly icon?: IconName }[]
  readonly onChange: (value: Value) => void
}

/** Chooses how something is shown. One way is always chosen. */
export const ViewToggle = <Value extends string>({ label, value, options, onChange }: ViewToggleProps<Value>) => (
  <MwToggleGroup
    aria-label={label}
    deselectable={false}
    value={[value]}
    onValueChange={([chosen]) => {
      const option = options.find(known => known.value === chosen)
      if (option) onChange(option.value)
    }}
  >
    {options.map(({ value: option, label: name, icon }) =>
      icon ? (
        <Toggle key={option} value={option} size="medium" aria-label={name} title={name}>
          <MwIcon name={icon} />
        </Toggle>
      ) : (
        <Toggle key={option} value={option} size="small">
          {name}
        </Toggle>
      ),
    )}
  </MwToggleGroup>
)
