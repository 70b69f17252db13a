import { type ComponentProps, type KeyboardEvent, useRef } from 'react'
import { InputGroup, MwInputGroupAddon, MwInputGroupButton, MwInputGroupInput } from '#design/fields/input-group.tsx'
import { MwIcon } from '#design/icons/icon.tsx'

type SearchBoxProps = Pick<ComponentProps<typeof InputGroup>, 'role' | 'variant' | 'size' | 'className'> &
  Pick<ComponentProps<typeof MwInputGroupInput>, 'id' | 'maxLength' | 'placeholder'> & {
    readonly label: string
    readonly value: string
    readonly onValueChange: (value: string) => void
    readonly onEnter?: () => void
  }

/** Searches what stands around it. Escape clears it first, and closes a dialog only once it is empty. */
export function SearchBox(props: SearchBoxProps) {
  const { role, variant, size, className, label, placeholder = label, value, onValueChange, onEnter, ...rest } = props
  const input = useRef<HTMLInputElement>(null)
  const iconSize = size === 'small' ? 'small' : 'medium'
  const press = (event: KeyboardEvent) => {
    if (event.nativeEvent.isComposing) return
    if (event.key === 'Enter') onEnter?.()
    if (event.key !== 'Escape' || value === '') return
    event.preventDefault()
    event.stopPropagation()
    onValueChange('')
  }
  const clear = () => {
    onValueChange('')
    input.current?.focus()
  }
  return (
    <InputGroup role={role} variant={variant} size={size} className={className}>
      <MwInputGroupAddon>
        <MwIcon name="search" size={iconSize} />
      </MwInputGroupAddon>
      <MwInputGroupInput
        {...rest}
        ref={input}
        type="search"
        name="search"
        aria-label={label}
        placeholder={placeholder}
        autoComplete="off"
        value={value}
        onValueChange={onValueChange}
        onKeyDown={press}
      />
      {value && (
        <MwInputGroupAddon align="inline-end">
          <MwInputGroupButton size="icon-extra-small" aria-label="Clear search" title="Clear" onClick={clear}>
            <MwIcon name="close" size={iconSize} />
          </MwInputGroupButton>
        </MwInputGroupAddon>
      )}
    </InputGroup>
  )
}
