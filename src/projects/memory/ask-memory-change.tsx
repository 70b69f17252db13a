import { type SubmitEvent, useState } from 'react'
import { IconButton } from '#design/button/icon-button.tsx'
import { LabelledField, MwFieldError } from '#design/fields/field.tsx'
import { Input } from '#design/fields/input.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { MutedText } from '#design/type/text.tsx'
import { isFailure } from '#src/backend/failure-message.ts'
import { textIn } from '#src/host/drafts/drafts.ts'
import { useText } from '#src/host/drafts/use-text.ts'

export type AskMemoryChangeProps = {
  readonly projectId: string
  readonly onAsk: (text: string, messageId: string) => Promise<void>
}

/** Leaves a change of the memory to the coordinator. */
export function AskMemoryChange({ projectId, onAsk }: AskMemoryChangeProps) {
  const { text, shown, isSent, write, take } = useText(textIn(projectId, `ask-memory:${projectId}`))
  const [outcome, setOutcome] = useState<'sent' | 'failed'>()
  // Only the answer was lost: the text has left the field since.
  const state = outcome === 'failed' && !text ? 'sent' : outcome
  const submit = async (event: SubmitEvent) => {
    event.preventDefault()
    if (isSent || !text.trim()) return
    setOutcome(undefined)
    const taken = take()
    try {
      await onAsk(taken.text.trim(), taken.id)
      taken.told()
      setOutcome('sent')
    } catch (error) {
      taken.refused()
      if (isFailure(error)) setOutcome('failed')
    }
  }
  const type = (value: string) => {
    write(value)
    if (state === 'sent' || !value) setOutcome(undefined)
  }
  return (
    <MwStack as="form" gap={2} aria-label="Ask for a change to memory" onSubmit={event => void submit(event)}>
      <LabelledField
        label="Tell the coordinator what to change or remove"
        disabled={isSent}
        invalid={state === 'failed'}
      >
        <MwRow gap={2} wrap={false}>
          <MwStack grow>
            <Input name="change" placeholder="Tell the coordinator what to update" value={shown} onValueChange={type} />
          </MwStack>
          <IconButton
            icon="send"
            type="submit"
            size="icon"
            variant="outline"
            aria-label="Send"
            disabled={isSent || !text.trim()}
          />
        </MwRow>
        {state === 'failed' && <MwFieldError>Couldn’t send that. Your text is kept.</MwFieldError>}
      </LabelledField>
      {state === 'sent' && <MutedText role="status">Sent to the coordinator.</MutedText>}
    </MwStack>
  )
}
