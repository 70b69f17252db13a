import type { KeyboardEvent } from 'react'
import { Button } from '#design/button/button.tsx'
import {
  MwSelectItem,
  MwSelectSearchedContent,
  MwSelectTrigger,
  MwSelectValue,
  Select,
} from '#design/choices/select.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'

type LinkPickerProps = {
  readonly label: string
  readonly placeholder: string
  readonly options: readonly { readonly value: string; readonly label: string }[]
  readonly onPick: (value: string) => void
  readonly onCancel: () => void
}

/** Chooses what a card is linked with. */
export const LinkPicker = ({ label, placeholder, options, onPick, onCancel }: LinkPickerProps) => (
  <MwRow gap={2} wrap={false} onKeyDown={closeOnEscape(onCancel)}>
    <MwStack grow>
      <Select value={null} onValueChange={value => typeof value === 'string' && onPick(value)}>
        <MwSelectTrigger aria-label={label} autoFocus>
          <MwSelectValue placeholder={placeholder} />
        </MwSelectTrigger>
        <MwSelectSearchedContent label="Search">
          {options.map(option => (
            <MwSelectItem key={option.value} value={option.value}>
              {option.label}
            </MwSelectItem>
          ))}
        </MwSelectSearchedContent>
      </Select>
    </MwStack>
    <Button variant="ghost" onClick={onCancel}>
      Cancel
    </Button>
  </MwRow>
)

/** Closes what is open inside of a dialog, and leaves the dialog open. */
export const closeOnEscape = (close: () => void) => (event: KeyboardEvent) => {
  if (event.key !== 'Escape' || event.defaultPrevented) return
  event.preventDefault()
  event.stopPropagation()
  close()
}
