import { useState, type SubmitEvent } from 'react'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { DialogRoot } from '#kit/overlays/dialog/dialog-parts.tsx'
import { Input } from '#design/fields/input.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { MwDialogDescription, MwDialogFooter, MwDialogHeader, MwDialogTitle } from '#design/overlays/dialog-parts.tsx'
import { MwDialogContent } from '#design/overlays/dialog.tsx'
import { MwTabsList, MwTabsTab, Tabs } from '#design/tabs/tabs.tsx'
import { failureMessage } from '#src/backend/failure-message.ts'
import { waitHere } from '#src/lib/wait-here.ts'
import { SubmitButton } from './submit-button.tsx'
import { useBusy } from './use-busy.ts'

type ChannelType = 'text' | 'voice'

/**
 * What a dialog waits for before it closes. The promise gives what came of it and rejects when nothing did: a failure that
 * somebody has swallowed gives nothing, which doesn't fit. Who answers nothing at once looks after the text themselves.
 */
export type Saving = void | Promise<NonNullable<unknown>>

type NameDialogProps = {
  readonly title: string
  readonly description?: string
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
  /** Gets the name without blanks around it. */
  readonly onSubmit: (name: string, type: ChannelType) => Saving
  readonly onClose: () => void
}

/** Asks for a name. What was typed stays when it couldn't be saved. */
export function NameDialog(props: NameDialogProps) {
  const { title, description, initial = '', placeholder, action, maxLength, onSubmit, onClose } = props
  const { withType = false, initialType = 'text', optional = false } = props
  const [text, setText] = useState(initial)
  const [type, setType] = useState(initialType)
  const name = text.trim()
  const isMissing = !name && !optional
  const [isBusy, save] = useBusy(async () => {
    try {
      const { isHere } = await waitHere(Promise.try<unknown, [string, ChannelType]>(onSubmit, name, type))
      if (isHere) onClose()
    } catch (error) {
      defaultToaster.error(failureMessage(error, "Couldn't save"))
    }
  })
  const submit = (event: SubmitEvent) => {
    event.preventDefault()
    if (!isMissing) void save()
  }

  return (
    <DialogRoot open onOpenChange={open => !open && onClose()}>
      <MwDialogContent initialFocus="[data-name-field]">
        <MwStack as="form" gap={4} onSubmit={submit}>
          <MwDialogHeader>
            <MwDialogTitle>{title}</MwDialogTitle>
            {description && <MwDialogDescription>{description}</MwDialogDescription>}
          </MwDialogHeader>
          {withType && (
            <Tabs value={type} onValueChange={value => setType(value === 'voice' ? 'voice' : 'text')}>
              <MwTabsList aria-label="Channel type" fill followHover>
                <MwTabsTab value="text">Text</MwTabsTab>
                <MwTabsTab value="voice">Voice</MwTabsTab>
              </MwTabsList>
            </Tabs>
          )}
          <Input
            data-name-field=""
            aria-label={title}
            placeholder={placeholder}
            maxLength={maxLength}
            value={text}
            onValueChange={setText}
          />
          <MwDialogFooter>
            <SubmitButton busy={isBusy} disabled={isMissing}>
              {action}
            </SubmitButton>
          </MwDialogFooter>
        </MwStack>
      </MwDialogContent>
    </DialogRoot>
  )
}
