import { useState, type SubmitEvent } from 'react'
import { OpenDialog } from '#design/overlays/dialog.tsx'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { Input } from '#design/fields/input.tsx'
import { Textarea } from '#design/fields/textarea.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { MwDialogDescription, MwDialogFooter, MwDialogHeader, MwDialogTitle } from '#design/overlays/dialog-parts.tsx'
import { MwTabsList, MwTabsTab, Tabs } from '#design/tabs/tabs.tsx'
import { failureMessage } from '#src/backend/failure-message.ts'
import { useFirst } from '#src/lib/use-effects.ts'
import { waitHere } from '#src/lib/wait-here.ts'
import { isOvertaken } from '#src/records/record-errors.ts'
import { OvertakenNotice } from './overtaken-notice.tsx'
import { SubmitButton } from './submit-button.tsx'
import type { TextPlace } from '#src/host/drafts/drafts.ts'
import { thenTypeBelow } from './then-type-below.ts'
import { useBusy } from './use-busy.ts'
import { useEdit } from './use-edit.ts'

type ChannelType = 'text' | 'voice'

/**
 * What a dialog waits for before it closes. The promise gives what came of it and rejects when nothing did: a failure that
 * somebody has swallowed gives nothing, which doesn't fit. Who answers nothing at once looks after the text themselves.
 */
export type Saving = void | Promise<NonNullable<unknown>>

type NameDialogProps = {
  readonly title: string
  readonly description?: string
  /** As it is called now. */
  readonly initial?: string
  readonly placeholder?: string
  /** On the button. */
  readonly action: string
  /** For a new channel: asks for its type too. */
  readonly withType?: boolean
  readonly initialType?: ChannelType
  /** The name may be empty. */
  readonly optional?: boolean
  readonly maxLength?: number
  /** There a text that takes some writing stays until it is saved. */
  readonly place?: TextPlace
  /** Gets the name without blanks around it. */
  readonly onSubmit: (name: string, type: ChannelType) => Saving
  readonly onClose: () => void
}

/** Asks for a name. What was typed stays when it couldn't be saved. */
export function NameDialog(props: NameDialogProps) {
  const { title, description, initial = '', placeholder, action, maxLength, place, onSubmit, onClose } = props
  const { withType = false, initialType = 'text', optional = false } = props
  const [type, setType] = useState(initialType)
  const onSave = async (name: string) => {
    try {
      const { isHere } = await waitHere(Promise.try<unknown, [string, ChannelType]>(onSubmit, name, type))
      if (isHere) onClose()
    } catch (error) {
      if (!isOvertaken(error)) defaultToaster.error(failureMessage(error, "Couldn't save"))
      throw error
    }
  }
  const edit = useEdit({ value: initial, place, onSave })
  const [isEmptyBusy, saveEmpty] = useBusy(() => onSave('').catch(() => {})) // it has been told
  const { draft, base, status } = edit
  /** A project's goal may have several lines, and is also the topic of its chat. */
  const NameField = useFirst(draft.includes('\n') || undefined) ? Textarea : Input
  const isMissing = !draft.trim() && !optional
  const submit = (event: SubmitEvent) => {
    event.preventDefault()
    if (isMissing) return
    // Somebody else may have changed it since, and that isn't theirs to take back who typed nothing.
    if (draft.trim() !== base) edit.saveDraft()
    else if (base) onClose()
    else void saveEmpty()
  }

  return (
    <OpenDialog onClose={onClose} initialFocus="[data-name-field]">
      <MwStack as="form" gap={4} onSubmit={submit}>
        <MwDialogHeader>
          <MwDialogTitle>{title}</MwDialogTitle>
          {description && <MwDialogDescription>{description}</MwDialogDescription>}
        </MwDialogHeader>
        {withType && (
          <Tabs
            value={type}
            onValueChange={(value, details) => {
              setType(value === 'voice' ? 'voice' : 'text')
              thenTypeBelow(details)
            }}
          >
            <MwTabsList aria-label="Channel type" fill followHover>
              <MwTabsTab value="text">Text</MwTabsTab>
              <MwTabsTab value="voice">Voice</MwTabsTab>
            </MwTabsList>
          </Tabs>
        )}
        <NameField
          data-name-field=""
          aria-label={title}
          placeholder={placeholder}
          maxLength={maxLength}
          value={draft}
          readOnly={status === 'saving'}
          onValueChange={text => edit.edit(text)}
        />
        {status === 'overtaken' && <OvertakenNotice theirs={base} onKeepMine={edit.saveOver} onTakeTheirs={onClose} />}
        <MwDialogFooter>
          <SubmitButton busy={status === 'saving' || isEmptyBusy} disabled={isMissing || status === 'overtaken'}>
            {action}
          </SubmitButton>
        </MwDialogFooter>
      </MwStack>
    </OpenDialog>
  )
}
