import { MwToggleGroup, Toggle } from '#design/choices/toggle.tsx'

type PickerProps = {
  readonly tags: readonly string[]
  /** The chosen ones. */
  readonly value: readonly string[]
  readonly onChange: (tags: readonly string[]) => void
  readonly max?: number
  readonly label: string
}

export const ForumTagPicker = ({ tags, value, onChange, max = Infinity, label }: PickerProps) => (
  <MwToggleGroup multiple gap={1} aria-label={label} value={value} onValueChange={onChange}>
    {tags.map(tag => (
      <Toggle
        key={tag}
        value={tag}
        variant="outline"
        size="small"
        shape="pill"
        tone="accent"
        disabled={value.length >= max && !value.includes(tag)}
      >
        {tag}
      </Toggle>
    ))}
  </MwToggleGroup>
)
