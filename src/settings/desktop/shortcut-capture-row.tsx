import { type KeyboardEvent, useRef, useState } from 'react'
import { SettingsShortcutRow } from '#src/forms/setting-rows/settings-rows.tsx'
import {
  acceleratorFromKey,
  acceleratorParts,
  acceleratorText,
  modifierAccelerator,
} from '#src/host/keys/accelerators.ts'
import { isMac } from '#src/host/platform.ts'

type ShortcutCaptureRowProps = {
  readonly id: string
  readonly label: string
  readonly hint?: string
  /** An accelerator; empty when there is none. */
  readonly value: string
  /** It works while it is held, so that one key, or modifiers alone, will do. */
  readonly held?: boolean
  /** Gets an empty one when it is cleared. */
  readonly onChange: (accelerator: string) => void
  /** What else has the keys already. */
  readonly owner?: (accelerator: string) => string | undefined
}

const keyCount = (accelerator: string) => accelerator.split('+').length

/** Takes the next keys that are pressed as the shortcut. Escape leaves it as it is, and Tab goes on to the next row. */
export function ShortcutCaptureRow({ value, held = false, onChange, owner, ...row }: ShortcutCaptureRowProps) {
  const [refusal, setRefusal] = useState<string>()
  /** Modifiers that are down. They count as soon as one of them is let go. */
  const pending = useRef('')
  const finish = (event: KeyboardEvent, accelerator: string) => {
    pending.current = ''
    const taken = owner?.(accelerator)
    if (taken) return setRefusal(`${acceleratorText(accelerator, isMac)} is taken: ${taken}.`)
    onChange(accelerator)
    leave(event)
  }

  const press = (event: KeyboardEvent) => {
    setRefusal(undefined)
    if (event.key === 'Tab' && !event.ctrlKey && !event.altKey && !event.metaKey) {
      pending.current = ''
      return undefined
    }
    event.preventDefault()
    // Neither the dialog nor the application acts on keys that are being chosen.
    event.stopPropagation()
    if (event.key === 'Backspace' || event.key === 'Delete') return onChange('')
    if (event.key === 'Escape') {
      pending.current = ''
      return leave(event)
    }
    const accelerator = acceleratorFromKey(event, isMac)
    if (accelerator !== null) {
      pending.current = ''
      if (held || keyCount(accelerator) > 1) finish(event, accelerator)
      return undefined
    }
    const modifiers = held ? modifierAccelerator(event, isMac) : null
    if (modifiers && (!pending.current || keyCount(modifiers) >= keyCount(pending.current))) pending.current = modifiers
    return undefined
  }
  const release = (event: KeyboardEvent) => {
    if (pending.current) finish(event, pending.current)
  }
  return (
    <SettingsShortcutRow
      {...row}
      keys={acceleratorParts(value, isMac)}
      refusal={refusal}
      onKeyDown={press}
      onKeyUp={release}
    />
  )
}

const leave = ({ currentTarget }: KeyboardEvent) => {
  if (currentTarget instanceof HTMLElement) currentTarget.blur()
}
