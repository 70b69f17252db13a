import { MwFieldLabel } from '#design/fields/field.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwRow } from '#design/layout/stacks.tsx'
import { Meta } from '#design/type/text.tsx'
import {
  AutosaveField,
  AutosaveFieldError,
  AutosaveFieldLine,
  AutosaveFieldTextarea,
  useAutosaveField,
} from '#src/forms/autosave-field.tsx'
import type { EditOptions } from '#src/forms/use-edit.ts'

type TextSettingEditorProps = Omit<EditOptions<string>, 'defaultStatus' | 'defaultError'> & {
  readonly id: string
  /** What a person must agree to before an agent writes in it: leaving the field saves it. */
  readonly 'data-agent-confirm'?: string
  readonly label: string
  readonly help?: string
  readonly placeholder?: string
  readonly maxLength: number
  /** With it the text has several lines. */
  readonly rows?: number
  /** It is code. */
  readonly mono?: boolean
  /** Shows how long the text is. */
  readonly count?: boolean
}

/** A text that is saved when it is left. A longer one is given up only after a question. */
export function TextSettingEditor(props: TextSettingEditorProps) {
  const { id, label, help, placeholder, maxLength, rows, mono = false, count = false, ...autosave } = props
  const helpId = help && `${id}-help`
  const field = { id, placeholder, maxLength, spellCheck: !mono, 'aria-describedby': helpId }
  return (
    <AutosaveField {...autosave}>
      <MwRow justify="between" gap={2}>
        <MwFieldLabel>{label}</MwFieldLabel>
        <SaveStatus />
      </MwRow>
      {rows === undefined ? (
        <AutosaveFieldLine {...field} asksAbout={label.toLowerCase()} />
      ) : (
        <AutosaveFieldTextarea
          {...field}
          rows={rows}
          variant={mono ? 'code' : 'default'}
          asksAbout={label.toLowerCase()}
        />
      )}
      {help && (
        <Meta as="p" id={helpId}>
          {help}
        </Meta>
      )}
      {count && <Length max={maxLength} />}
      <Reason />
    </AutosaveField>
  )
}

function SaveStatus() {
  const { status } = useAutosaveField('SaveStatus')
  if (status !== 'saving' && status !== 'saved') return null
  return (
    <MwRow role="status" gap={1}>
      {status === 'saved' && <MwIcon name="check" size="small" />}
      <Meta>{status === 'saved' ? 'Saved' : 'Saving…'}</Meta>
    </MwRow>
  )
}

const digits = new Intl.NumberFormat('en')

function Length({ max }: { readonly max: number }) {
  const { draft } = useAutosaveField('Length')
  return (
    <Meta>
      {digits.format(String(draft).length)} / {digits.format(max)}
    </Meta>
  )
}

function Reason() {
  const { status, error } = useAutosaveField('Reason')
  return <AutosaveFieldError>{status === 'error' && `${error} Your text is kept.`}</AutosaveFieldError>
}
