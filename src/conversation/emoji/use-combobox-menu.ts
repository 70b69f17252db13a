import { type RefObject, useLayoutEffect, useRef, useState } from 'react'

type ComboboxMenu = {
  /** For the text field. */
  readonly field: {
    readonly role: 'combobox'
    readonly 'aria-expanded': boolean
    readonly 'aria-autocomplete': 'list'
    readonly 'aria-controls'?: string
    readonly 'aria-activedescendant'?: string
  }
  /** Handles a key of the field; false leaves it to the field. */
  readonly key: (name: string) => boolean
  /** For the list of suggestions, whose options carry their value as `data-value`. */
  readonly menu: {
    readonly ref: RefObject<HTMLDivElement | null>
    readonly highlight: string | null
    readonly onHighlight: (value: string | null) => void
  }
}

const OPTION = '[role=option]:not([aria-disabled=true], [hidden])'

/** Lets a text field drive a list of suggestions that is drawn elsewhere. Another `resetKey` forgets the highlight. */
export function useComboboxMenu(isOpen: boolean, resetKey: unknown): ComboboxMenu {
  const ref = useRef<HTMLDivElement>(null)
  const [highlighted, setHighlighted] = useState<{ value: string | null; for: unknown }>({ value: null, for: resetKey })
  if (!Object.is(highlighted.for, resetKey)) setHighlighted({ value: null, for: resetKey })
  const highlight = highlighted.value
  const onHighlight = (value: string | null) => setHighlighted({ value, for: resetKey })
  const drawn = useDrawnIds(ref, isOpen)

  const key = (name: string) => {
    const options = isOpen ? Array.from(ref.current?.querySelectorAll<HTMLElement>(OPTION) ?? []) : []
    const current = options.findIndex(option => option.ariaSelected === 'true')
    if (name === 'Enter' || name === 'Tab') {
      options[current]?.click()
      return current >= 0
    }
    const step = { ArrowDown: 1, ArrowUp: -1 }[name]
    if (step === undefined || options.length === 0) return false
    const from = current < 0 && step < 0 ? options.length : current
    const target = options[(from + step + options.length) % options.length]
    target?.scrollIntoView({ block: 'nearest' })
    onHighlight(target?.dataset.value ?? null)
    return true
  }

  return {
    field: { role: 'combobox', 'aria-expanded': isOpen, 'aria-autocomplete': 'list', ...drawn },
    key,
    menu: { ref, highlight, onHighlight },
  }
}

/** The ids that the field refers to, read from the list as it is drawn. */
function useDrawnIds(ref: RefObject<HTMLElement | null>, isOpen: boolean) {
  const [ids, setIds] = useState<{ list?: string; option?: string }>({})
  // oxlint-disable-next-line react-hooks/exhaustive-deps -- whatever draws the list may change them; equal ones end it
  useLayoutEffect(() => {
    const list = isOpen ? ref.current?.querySelector('[role=listbox]')?.id : undefined
    const option = isOpen ? ref.current?.querySelector('[role=option][aria-selected=true]')?.id : undefined
    if (list !== ids.list || option !== ids.option) setIds({ list, option })
  })
  return { 'aria-controls': ids.list, 'aria-activedescendant': ids.option }
}
