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
import { isComposing } from '#kit/core/parts/part-handlers.ts'

type CardAdditionProps = {
  readonly label: string
  readonly placeholder: string
  readonly options: readonly { readonly value: string; readonly label: string }[]
  readonly disabled?: boolean
  readonly autoFocus?: boolean
  readonly onPick: (value: string) => void
}

/** Adds what is picked to a card at once. So typing only searches: a closed list would pick by the first letter. */
export const CardAddition = ({ label, placeholder, options, disabled, autoFocus, onPick }: CardAdditionProps) => (
  <MwStack grow>
    <Select value={null} disabled={disabled} onValueChange={value => typeof value === 'string' && onPick(value)}>
      <MwSelectTrigger aria-label={label} autoFocus={autoFocus}>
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
)

type LinkPickerProps = CardAdditionProps & { readonly onCancel: () => void }

/** Chooses what a card is linked with. */
export const LinkPicker = ({ onCancel, ...addition }: LinkPickerProps) => (
  <MwRow gap={2} wrap={false} onKeyDown={closeOnEscape(onCancel)}>
    <CardAddition {...addition} autoFocus />
    <Button variant="ghost" onClick={onCancel}>
      Cancel
    </Button>
  </MwRow>
)

/** Closes what is open inside of a dialog, and leaves the dialog open. */
export const closeOnEscape = (close: () => void) => (event: KeyboardEvent) => {
  if (event.key !== 'Escape' || event.defaultPrevented || isComposing(event.nativeEvent)) return
  event.preventDefault()
  event.stopPropagation()
  close()
}
