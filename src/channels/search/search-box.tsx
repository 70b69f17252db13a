import { type KeyboardEvent, type MouseEvent, useEffect, useRef, useState } from 'react'
import { MwInputGroupAddon, MwInputGroupButton, MwInputGroupInput, InputGroup } from '#design/fields/input-group.tsx'
import { MwPanelHeaderSearch } from '#design/frame/panel-header-search.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwPopoverContent } from '#design/overlays/popover.tsx'
import { KeyboardKey } from '#design/type/keyboard-key.tsx'
import { shortcutHint } from '#kit/behaviours/shortcut-hint.ts'
import { shortcutAriaKeys } from '#kit/behaviours/shortcut-keys.ts'
import { useShortcut } from '#kit/core/react/use-shortcut.ts'
import { PopoverRoot } from '#kit/overlays/popover/popover-parts.tsx'
import { createInputHistory } from '#kit/text-entry/input-history.ts'
import { useComboboxMenu } from '#src/conversation/emoji/use-combobox-menu.ts'
import { isSearching } from '#src/host/arrival.ts'
import { SearchOptionsMenu } from './search-options-menu.tsx'
import { endsLikeFilter, lastWordOf, MAX_QUERY_CHARS, searchSuggestions, withSuggestion } from './search-suggestions.ts'

const LABEL = 'Search messages'
const SHORTCUT = 'mod+f'
const MAX_HISTORY = 20

type SearchBoxProps = {
  readonly placeholder: string
  /** What was found is on show. */
  readonly open: boolean
  /** It is hidden for now, and comes back by `onReopen`. */
  readonly away?: boolean
  readonly initial?: string
  readonly onSearch: (text: string) => void
  readonly onReopen?: () => void
  /** The person is done here. */
  readonly onLeave?: () => void
  /** Names that filters can have. */
  readonly people?: readonly string[]
  readonly channels?: readonly string[]
}

/** Searches the messages of the open place. Give it a key for each place. */
export function SearchBox(props: SearchBoxProps) {
  const {
    placeholder,
    open,
    away = false,
    initial = '',
    onSearch,
    onReopen,
    onLeave,
    people = [],
    channels = [],
  } = props
  const [text, setText] = useState(initial)
  const [isFocused, setFocused] = useState(false)
  const [group, setGroup] = useState<HTMLElement | null>(null)
  const field = useRef<HTMLInputElement>(null)
  const history = useSearchHistory(field, setText)

  const [wasOpen, setWasOpen] = useState(open)
  if (wasOpen !== open) {
    setWasOpen(open)
    if (!open) setText('')
  }

  const word = lastWordOf(text)
  const suggestions = searchSuggestions(text, word, people, channels)
  const isMenuOpen = isFocused && suggestions.items.length > 0
  const combobox = useComboboxMenu(isMenuOpen, word)

  const write = (next: string) => {
    history.reset()
    setText(next)
  }
  const search = (wanted: string) => {
    if (!wanted) return
    history.add(wanted)
    onSearch(wanted)
  }
  const focusField = () => {
    if (field.current?.checkVisibility()) return field.current.select() // which focuses it too
    // A narrow header shows only the button that opens the field.
    field.current?.closest('[data-slot=panel-header-search]')?.querySelector('button')?.click()
  }
  useShortcut(`${SHORTCUT} ctrl+f`, focusField)

  const handleKey = (event: KeyboardEvent) => {
    const { key, nativeEvent } = event
    if (nativeEvent.isComposing) return
    if (!text) leaveByTab(event)
    const isMeantAsIs = key === 'Enter' && combobox.menu.highlight === null && endsLikeFilter(text, word)
    if (isMenuOpen && key !== 'Tab' && !isMeantAsIs && combobox.key(key)) return event.preventDefault()
    if (suggestions.items.length === 0 && history.keydown(nativeEvent)) return
    if (key === 'Enter') search(text.trim())
    else if (key === 'Escape') {
      write('')
      field.current?.blur()
      onLeave?.()
    }
  }
  /** The next thing for somebody who has searched is what was found, which stands behind the whole conversation. */
  const leaveByTab = (event: KeyboardEvent) => {
    const hit = document.querySelector<HTMLElement>('[data-search-hits] button')
    if (event.key !== 'Tab' || event.shiftKey || !open || !hit) return
    event.preventDefault()
    hit.focus()
  }
  const reopen = (event: MouseEvent) => {
    const isFoldedButton = event.target instanceof Element && event.target.closest('button')?.ariaLabel === LABEL
    // By now the field is open too, for whoever looks for something else.
    if (away && isFoldedButton) onReopen?.()
  }
  useEffect(() => {
    // Results that cover the conversation bring a box of their own, and the keys go on there. At a start, the shortcut may
    // have been quicker than the box.
    if (initial || isSearching('ctrl+f cmd+f')) focusField()
  }, [initial])

  return (
    <MwPanelHeaderSearch label={LABEL} onClick={reopen}>
      <InputGroup ref={setGroup} variant="quiet" size="small">
        <MwInputGroupAddon>
          <MwIcon name="search" size="small" />
        </MwInputGroupAddon>
        <MwInputGroupInput
          ref={field}
          aria-label={LABEL}
          aria-keyshortcuts={shortcutAriaKeys(SHORTCUT)}
          placeholder={placeholder}
          maxLength={MAX_QUERY_CHARS}
          spellCheck={false}
          autoComplete="off"
          {...combobox.field}
          value={text}
          onValueChange={(next, { source }) => {
            write(next)
            if (source === 'agent') search(next.trim()) // it has no Enter
          }}
          onKeyDown={handleKey}
          onFocus={() => setFocused(true)}
          onBlur={() => setFocused(false)}
        />
        <MwInputGroupAddon align="inline-end">
          {text ? (
            <MwInputGroupButton
              size="icon-extra-small"
              aria-label="Clear search"
              onKeyDown={leaveByTab}
              onClick={() => {
                write('')
                field.current?.focus()
              }}
            >
              <MwIcon name="close" size="small" />
            </MwInputGroupButton>
          ) : (
            !isFocused && <KeyboardKey variant="plain">{shortcutHint(SHORTCUT)}</KeyboardKey>
          )}
        </MwInputGroupAddon>
      </InputGroup>
      <PopoverRoot open={isMenuOpen}>
        <MwPopoverContent
          flush
          anchor={group}
          side="bottom"
          align="end"
          initialFocus="none"
          finalFocus="none"
          aria-label="Search suggestions"
          onMouseDown={event => event.preventDefault()} // the field keeps the focus
        >
          <SearchOptionsMenu
            {...suggestions}
            menu={combobox.menu.ref}
            highlight={combobox.menu.highlight}
            onHighlight={combobox.menu.onHighlight}
            onPick={value => write(withSuggestion(text, value))}
          />
        </MwPopoverContent>
      </PopoverRoot>
    </MwPanelHeaderSearch>
  )
}

/** Recalls this box's earlier searches with the arrow keys. */
function useSearchHistory(field: React.RefObject<HTMLInputElement | null>, write: (text: string) => void) {
  const [history] = useState(() => {
    let entries: readonly string[] = []
    const { keydown, reset } = createInputHistory({
      entries: () => entries,
      read: () => field.current?.value ?? '',
      write,
    })
    return {
      keydown,
      reset,
      add(text: string) {
        if (entries.at(-1) !== text) entries = [...entries, text].slice(-MAX_HISTORY)
        reset()
      },
    }
  })
  return history
}
