import { type KeyboardEvent, useRef } from 'react'
import { InputGroup, MwInputGroupAddon, MwInputGroupButton, MwInputGroupInput } from '#design/fields/input-group.tsx'
import { MwIcon } from '#design/icons/icon.tsx'

type SettingsSearchBoxProps = {
  readonly query: string
  readonly onQueryChange: (query: string) => void
  /** Enter opens the first result. */
  readonly onEnter: () => void
}

export function SettingsSearchBox({ query, onQueryChange, onEnter }: SettingsSearchBoxProps) {
  const input = useRef<HTMLInputElement>(null)
  const press = (event: KeyboardEvent) => {
    if (event.nativeEvent.isComposing) return
    if (event.key === 'Enter') onEnter()
    // With nothing to clear, it closes the dialog.
    if (event.key !== 'Escape' || query === '') return
    event.preventDefault()
    event.stopPropagation()
    onQueryChange('')
  }
  const clear = () => {
    onQueryChange('')
    input.current?.focus()
  }
  return (
    <InputGroup>
      <MwInputGroupAddon>
        <MwIcon name="search" />
      </MwInputGroupAddon>
      <MwInputGroupInput
        ref={input}
        id="settings-search"
        type="search"
        aria-label="Search settings"
        placeholder="Search settings"
        autoComplete="off"
        value={query}
        onValueChange={onQueryChange}
        onKeyDown={press}
      />
      {query && (
        <MwInputGroupAddon align="inline-end">
          <MwInputGroupButton size="icon-extra-small" aria-label="Clear search" onClick={clear}>
            <MwIcon name="close" />
          </MwInputGroupButton>
        </MwInputGroupAddon>
      )}
    </InputGroup>
  )
}
