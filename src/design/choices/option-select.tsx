import { MwSelectContent, MwSelectItem, MwSelectTrigger, Select } from './select.tsx'

type OptionSelectProps<Value extends string> = {
  readonly id?: string
  /** Names it, unless a field around it has a label. */
  readonly label?: string
  readonly options: readonly { readonly value: Value; readonly label: string }[]
  /** Null while nothing is chosen. */
  readonly value: Value | null
  readonly placeholder?: string
  readonly disabled?: boolean
  readonly className?: string
  readonly onChoose: (value: Value) => void
}

/** A `Select` whose options are plain texts. */
export function OptionSelect<Value extends string>(props: OptionSelectProps<Value>) {
  const { id, label, options, value, placeholder, disabled, className, onChoose } = props
  return (
    <Select<Value>
      value={value}
      placeholder={placeholder}
      disabled={disabled}
      onValueChange={chosen => chosen !== null && onChoose(chosen)}
    >
      <MwSelectTrigger id={id} aria-label={label} className={className} />
      <MwSelectContent>
        {options.map(option => (
          <MwSelectItem key={option.value} value={option.value}>
            {option.label}
          </MwSelectItem>
        ))}
      </MwSelectContent>
    </Select>
  )
}
