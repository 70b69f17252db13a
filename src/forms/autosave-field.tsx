import {
  createContext,
  use,
  type ComponentProps,
  type ComponentType,
  type KeyboardEvent,
  type ReactNode,
  useId,
  useRef,
  useState,
} from 'react'
import { Button, SmallButton } from '#design/button/button.tsx'
import { Field, MwFieldError } from '#design/fields/field.tsx'
import { Input } from '#design/fields/input.tsx'
import { Textarea } from '#design/fields/textarea.tsx'
import { MwRow } from '#design/layout/stacks.tsx'
import { Text } from '#design/type/text.tsx'
import type { InputRootProps } from '#kit/text-entry/text-roots.tsx'
import { accessibleName } from '#kit/behaviours/accessible-name.ts'
import { useFirst, useMountEffect } from '#src/lib/use-effects.ts'
import { OvertakenNotice } from './overtaken-notice.tsx'
import { useAutosave } from './use-autosave.ts'
import type { EditOptions } from './use-edit.ts'

type Autosave = ReturnType<typeof useAutosave<unknown>>
const AutosaveContext = createContext<Autosave | undefined>(undefined)

type AutosaveFieldProps<Value> = EditOptions<Value> &
  Omit<ComponentProps<typeof Field>, 'disabled' | 'invalid' | 'children'> & { readonly children?: ReactNode }

/** A field without a button: a text is saved when it is left, a choice when it is made. */
export function AutosaveField<Value>(props: AutosaveFieldProps<Value>) {
  const { value, onSave, tidy, place, required, disabled, defaultStatus, defaultError, children, ...rest } = props
  const root = useRef<HTMLDivElement>(null)
  const readName = () => {
    const control = root.current?.querySelector('input, textarea, [role=combobox]')
    return control ? accessibleName(control) : ''
  }
  const edited = { value, onSave, tidy, place, required, disabled, defaultStatus, defaultError }
  const autosave = useAutosave({ ...edited, readName })
  const { status, error, base, saveOver, revert } = autosave
  return (
    // Its parts give it only values of its own kind.
    <AutosaveContext value={autosave as Autosave}>
      <Field
        ref={root}
        data-follow-ignore=""
        {...rest}
        disabled={disabled}
        invalid={status === 'error' || error !== ''}
      >
        {children}
        {status === 'overtaken' && (
          <OvertakenNotice theirs={String(base)} onKeepMine={saveOver} onTakeTheirs={revert} />
        )}
      </Field>
    </AutosaveContext>
  )
}

type InputProps = Omit<ComponentProps<typeof Input>, 'value' | 'defaultValue'> & {
  /** Such as the text of a group. */
  readonly as?: ComponentType<InputRootProps>
}

/** Enter saves. */
export function AutosaveFieldInput({ as: Control = Input, ...props }: InputProps) {
  const field = useTextField('AutosaveFieldInput', props, ({ key }) => key === 'Enter')
  return <Control {...props} {...field} />
}

type TextareaProps = Omit<ComponentProps<typeof Textarea>, 'value' | 'defaultValue'> & {
  /** Names the text, that is given up only after a question. */
  readonly asksAbout?: string
}

/** Enter begins a line, and saves together with Control or Command. */
export function AutosaveFieldTextarea({ asksAbout, ...props }: TextareaProps) {
  const [asking, setAsking] = useState<HTMLElement>()
  const { onBlur, onValueChange, ...field } = useTextField(
    'AutosaveFieldTextarea',
    props,
    ({ key, metaKey, ctrlKey }) => key === 'Enter' && (metaKey || ctrlKey),
  )
  const { draft, base } = useAutosaveField('AutosaveFieldTextarea')
  const askFirst = (event: KeyboardEvent<HTMLTextAreaElement>) => {
    if (asksAbout === undefined || event.key !== 'Escape' || event.nativeEvent.isComposing || draft === base) return
    event.preventDefault()
    setAsking(event.currentTarget)
  }
  return (
    <>
      <Textarea
        {...props}
        {...field}
        onKeyDown={event => {
          askFirst(event)
          field.onKeyDown(event)
        }}
        // The question's buttons take the focus.
        onBlur={event => !asking && onBlur(event)}
        onValueChange={(...change) => {
          setAsking(undefined)
          onValueChange(...change)
        }}
      />
      {asking && (
        <DiscardQuestion
          about={asksAbout}
          onAnswer={() => {
            setAsking(undefined)
            asking.focus()
          }}
        />
      )}
    </>
  )
}

type LineProps = Pick<
  TextareaProps,
  'id' | 'name' | 'placeholder' | 'maxLength' | 'spellCheck' | 'aria-describedby' | 'asksAbout'
>

/**
 * One line, unless the text has several: a field of one would lose the others. What is typed decides, not what is saved:
 * news from outside would take the field away from whoever writes in it.
 */
export function AutosaveFieldLine({ asksAbout, ...props }: LineProps) {
  const { draft } = useAutosaveField('AutosaveFieldLine')
  const hasSeveral = useFirst(String(draft).includes('\n') || undefined)
  return hasSeveral ? <AutosaveFieldTextarea {...props} asksAbout={asksAbout} /> : <AutosaveFieldInput {...props} />
}

type DiscardQuestionProps = { readonly about: string | undefined; readonly onAnswer: () => void }

function DiscardQuestion({ about, onAnswer }: DiscardQuestionProps) {
  const { revert } = useAutosaveField('AutosaveFieldTextarea')
  const id = useId()
  const keepOnEscape = (event: KeyboardEvent) => {
    if (event.key !== 'Escape') return
    event.preventDefault()
    event.stopPropagation()
    onAnswer()
  }
  return (
    <MwRow role="group" aria-labelledby={id} gap={2} onKeyDown={keepOnEscape}>
      <Text id={id}>Discard your changes to {about}?</Text>
      <SmallButton autoFocus onClick={onAnswer}>
        Keep editing
      </SmallButton>
      <Button
        variant="destructive"
        size="small"
        data-agent-confirm="Discard. This can't be undone."
        onClick={() => {
          revert()
          onAnswer()
        }}
      >
        Discard
      </Button>
    </MwRow>
  )
}

/** Why it wasn't saved, unless it has children that say so. */
export function AutosaveFieldError({ children, ...rest }: ComponentProps<typeof MwFieldError>) {
  const { status, error } = useAutosaveField('AutosaveFieldError')
  const reason = (status === 'error' && children) || error
  return (
    reason && (
      <MwFieldError match {...rest}>
        {reason}
      </MwFieldError>
    )
  )
}

/** A label with its control at the end of the line. */
export const AutosaveFieldRow = (props: ComponentProps<'div'>) => <MwRow justify="between" {...props} />

type TextFieldProps<Element extends HTMLElement> = Pick<ComponentProps<typeof Input>, 'onValueChange' | 'required'> & {
  readonly readOnly?: boolean
  readonly maxLength?: number
  readonly onBlur?: (event: React.FocusEvent<Element>) => void
  readonly onKeyDown?: (event: KeyboardEvent<Element>) => void
}

function useTextField<Element extends HTMLElement>(
  part: string,
  { onValueChange, onBlur, onKeyDown, required, readOnly, maxLength }: TextFieldProps<Element>,
  isCommit: (event: KeyboardEvent) => boolean,
) {
  const autosave = useAutosaveField(part)
  const { draft, status } = autosave
  if (typeof draft !== 'string') throw new Error(`${part} needs a text value on AutosaveField.`)
  useMountEffect(() => {
    const problem = lengthProblem(draft, maxLength) // a kept text may still have one
    if (problem && draft !== autosave.base) autosave.edit(draft, problem)
  })
  return {
    value: draft,
    required: required || autosave.required,
    readOnly: readOnly || status === 'saving',
    'aria-busy': status === 'saving',
    onValueChange: ((value, details) => {
      onValueChange?.(value, details)
      autosave.edit(value, lengthProblem(value, maxLength))
      // An agent is never in the field, so that it can't leave it either.
      if (details.source === 'agent') autosave.saveDraft(value)
    }) satisfies typeof onValueChange,
    onBlur: (event: React.FocusEvent<Element>) => {
      onBlur?.(event)
      autosave.saveDraft()
    },
    onKeyDown(event: KeyboardEvent<Element>) {
      onKeyDown?.(event)
      if (event.defaultPrevented || event.nativeEvent.isComposing) return
      if (event.key === 'Escape') {
        if (autosave.revert()) event.preventDefault()
      } else if (isCommit(event)) {
        event.preventDefault()
        event.currentTarget.blur()
      }
    },
  }
}

const digits = new Intl.NumberFormat('en-US')

/** Only a pasted text can be longer than the field allows. */
const lengthProblem = ({ length }: string, maxLength = Infinity) =>
  length > maxLength
    ? `Shorten this to ${digits.format(maxLength)} characters to save it. It has ${digits.format(length)}.`
    : ''

/** For the parts of the field. */
export function useAutosaveField(part: string): Autosave {
  const autosave = use(AutosaveContext)
  if (!autosave) throw new Error(`${part} goes inside AutosaveField.`)
  return autosave
}
