import { type ComponentProps, type KeyboardEvent, useId, useRef, useState } from 'react'
import { Button } from '#design/button/button.tsx'
import { Field, MwFieldDescription, MwFieldError, MwFieldLabel } from '#design/fields/field.tsx'
import { Input } from '#design/fields/input.tsx'
import { Textarea } from '#design/fields/textarea.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwRow } from '#design/layout/stacks.tsx'
import { Text } from '#design/type/text.tsx'
import { OvertakenNotice } from '#src/forms/overtaken-notice.tsx'
import { useAutosave } from '#src/forms/use-autosave.ts'

type TextSettingEditorProps = {
  readonly id: string
  readonly label: string
  readonly help?: string
  readonly placeholder?: string
  readonly value: string
  readonly maxLength: number
  /** With it the text has several lines. */
  readonly rows?: number
  /** An emptied field goes back to what is saved. */
  readonly required?: boolean
  readonly disabled: boolean
  /** It is code. */
  readonly mono?: boolean
  /** Shows how long the text is. */
  readonly count?: boolean
  /** Under this name a text that couldn't be saved outlasts the dialog. */
  readonly keptAs?: string
  /** How a typed text reads once it is saved. */
  readonly tidy?: (text: string) => string
  readonly onSave: (text: string) => Promise<void>
}

/** A text that is saved when it is left. A longer one is given up only after a question. */
export function TextSettingEditor(props: TextSettingEditorProps) {
  const { id, label, help, placeholder, maxLength, rows, disabled, mono = false, count = false } = props
  const autosave = useAutosave(props)
  const { draft, base, status, error, overtaken } = autosave
  const [isAsking, setAsking] = useState(false)
  const field = useRef<HTMLElement>(null)
  const questionId = useId()
  const isLong = rows !== undefined

  const pressKey = (event: KeyboardEvent<HTMLElement>) => {
    if (event.defaultPrevented || event.nativeEvent.isComposing) return
    if (event.key === 'Escape' && draft !== base) {
      event.preventDefault()
      event.stopPropagation()
      if (isLong) setAsking(true)
      else autosave.revert()
    } else if (event.key === 'Enter' && (!isLong || event.metaKey || event.ctrlKey)) {
      event.preventDefault()
      event.currentTarget.blur()
    }
  }
  const backToField = (discards: boolean) => {
    if (discards) autosave.revert()
    setAsking(false)
    field.current?.focus()
  }
  const keepOnEscape = (event: KeyboardEvent) => {
    if (event.key !== 'Escape') return
    event.preventDefault()
    event.stopPropagation()
    backToField(false)
  }
  const control = {
    ref: (element: HTMLElement | null) => void (field.current = element),
    id,
    placeholder,
    maxLength,
    value: draft,
    readOnly: status === 'saving',
    'aria-busy': status === 'saving',
    spellCheck: !mono,
    onValueChange(text: string) {
      autosave.edit(text)
      setAsking(false)
    },
    // The question's buttons take the focus.
    onBlur: () => !isAsking && autosave.saveDraft(),
    onKeyDown: pressKey,
  } satisfies ComponentProps<typeof Input> & ComponentProps<typeof Textarea>
  return (
    <Field disabled={disabled} invalid={status === 'error'}>
      <MwRow justify="between" gap={2}>
        <MwFieldLabel>{label}</MwFieldLabel>
        {status === 'saving' && (
          <Text role="status" variant="metadata" muted>
            Saving…
          </Text>
        )}
        {status === 'saved' && <SavedMark />}
      </MwRow>
      {isLong ? <Textarea {...control} rows={rows} variant={mono ? 'code' : 'default'} /> : <Input {...control} />}
      {help && <MwFieldDescription>{help}</MwFieldDescription>}
      {count && (
        <Text variant="metadata" muted>
          {digits.format(draft.length)} / {digits.format(maxLength)}
        </Text>
      )}
      {status === 'error' && <MwFieldError>{error} Your text is kept.</MwFieldError>}
      {overtaken && (
        <OvertakenNotice theirs={base} onKeepMine={autosave.saveOver} onTakeTheirs={() => void autosave.revert()} />
      )}
      {isAsking && (
        <MwRow role="group" aria-labelledby={questionId} gap={2} onKeyDown={keepOnEscape}>
          <Text id={questionId}>Discard your changes to {label.toLowerCase()}?</Text>
          <Button variant="outline" size="small" autoFocus onClick={() => backToField(false)}>
            Keep editing
          </Button>
          <Button
            variant="destructive"
            size="small"
            data-agent-confirm="Discard. This can't be undone."
            onClick={() => backToField(true)}
          >
            Discard
          </Button>
        </MwRow>
      )}
    </Field>
  )
}

const digits = new Intl.NumberFormat('en')

const SavedMark = () => (
  <MwRow role="status" gap={1}>
    <MwIcon name="check" size="small" />
    <Text variant="metadata" muted>
      Saved
    </Text>
  </MwRow>
)
