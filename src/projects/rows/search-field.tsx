import type { ComponentProps, KeyboardEvent, MouseEvent } from 'react'
import { InputGroup, MwInputGroupAddon, MwInputGroupButton, MwInputGroupInput } from '#design/fields/input-group.tsx'
import { MwPanelHeaderSearch } from '#design/frame/panel-header-search.tsx'
import { MwIcon } from '#design/icons/icon.tsx'

const MAX_LENGTH = 200

type SearchFieldProps = Pick<ComponentProps<'div'>, 'style'> & {
  readonly label: string
  readonly value: string
  readonly onChange: (value: string) => void
}

/** Searches what is below a header. */
export function SearchField({ label, value, onChange, style }: SearchFieldProps) {
  const clearByKey = (event: KeyboardEvent) => {
    if (event.key !== 'Escape' || !value) return
    event.preventDefault()
    event.stopPropagation()
    onChange('')
  }
  const clear = ({ currentTarget }: MouseEvent<HTMLElement>) => {
    onChange('')
    currentTarget.closest('[role="search"]')?.querySelector('input')?.focus()
  }
  return (
    <MwPanelHeaderSearch label={label} style={style}>
      <InputGroup role="search" variant="quiet" size="small">
        <MwInputGroupAddon>
          <MwIcon name="search" size="small" />
        </MwInputGroupAddon>
        <MwInputGroupInput
          type="search"
          aria-label={label}
          placeholder={label}
          maxLength={MAX_LENGTH}
          value={value}
          onValueChange={onChange}
          onKeyDown={clearByKey}
        />
        {value && (
          <MwInputGroupAddon align="inline-end">
            <MwInputGroupButton size="icon-extra-small" aria-label="Clear search" title="Clear" onClick={clear}>
              <MwIcon name="close" size="small" />
            </MwInputGroupButton>
          </MwInputGroupAddon>
        )}
      </InputGroup>
    </MwPanelHeaderSearch>
  )
}
