import { MwSegmentedControlItem, SegmentedControl } from '#design/choices/segmented-control.tsx'

type FilterControlProps<Value extends string> = {
  readonly label: string
  readonly value: Value
  readonly items: readonly (readonly [value: Value, text: string])[]
  readonly onChange: (value: Value) => void
  /** What an agent's choice does, told to the person who is asked first. */
  readonly confirm?: string
}

/** One of a few, side by side. */
export const FilterControl = <Value extends string>(props: FilterControlProps<Value>) => (
  <SegmentedControl
    size="small"
    aria-label={props.label}
    value={props.value}
    data-agent-confirm={props.confirm}
    onValueChange={value => {
      const chosen = props.items.find(([known]) => known === value)
      if (chosen) props.onChange(chosen[0])
    }}
  >
    {props.items.map(([value, text]) => (
      <MwSegmentedControlItem key={value} value={value}>
        {text}
      </MwSegmentedControlItem>
    ))}
  </SegmentedControl>
)
