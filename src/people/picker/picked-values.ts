import { createContext, use, useMemo, useState } from 'react'

export type Picker = {
  /** In the order in which they were picked. */
  readonly picked: readonly string[]
  readonly multiple: boolean
  readonly query: string
  readonly toggle: (value: string) => void
  readonly remove: (value: string) => void
  readonly disabled: boolean
}

export const PickerContext = createContext<Picker | undefined>(undefined)

/** What the parts read of the picker around them. */
export function usePicker(part: string): Picker {
  const picker = use(PickerContext)
  if (!picker) throw new Error(`${part} goes inside PeoplePicker.`)
  return picker
}

export type PickedOptions = {
  readonly multiple?: boolean
  readonly picked?: readonly string[]
  readonly defaultPicked?: readonly string[]
  readonly onPickedChange?: (picked: readonly string[]) => void
  readonly disabled?: boolean
}

/** Holds what is picked, unless the page does. */
export function usePicked(options: PickedOptions, query: string): Picker {
  const { multiple = false, picked: given, defaultPicked = [], onPickedChange, disabled = false } = options
  const [own, setOwn] = useState(defaultPicked)
  const picked = given ?? own
  return useMemo(() => {
    const change = (next: readonly string[]) => {
      setOwn(next)
      onPickedChange?.(next)
    }
    const remove = (value: string) => {
      if (!disabled && picked.includes(value)) change(picked.filter(other => other !== value))
    }
    const toggle = (value: string) => {
      if (disabled) return
      if (!multiple) change([value])
      else if (picked.includes(value)) remove(value)
      else change([...picked, value])
    }
    return { picked, multiple, query, toggle, remove, disabled }
  }, [picked, multiple, query, disabled, onPickedChange])
}
