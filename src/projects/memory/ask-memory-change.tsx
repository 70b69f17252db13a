import { type SubmitEvent, useState } from 'react'
import { Button } from '#design/button/button.tsx'
import { Field, MwFieldError, MwFieldLabel } from '#design/fields/field.tsx'
import { Input } from '#design/fields/input.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { Text } from '#design/type/text.tsx'

/** Leaves a change of the memory to the coordinator. */
export function AskMemoryChange({ onAsk }: { readonly onAsk: (text: string) => Promise<void> }) {
  const [text, setText] = useState('')
  const [state, setState] = useState<'idle' | 'sending' | 'sent' | 'failed'>('idle')
  const isSending = state === 'sending'
  const submit = async (event: SubmitEvent) => {
    event.preventDefault()
    if (isSending || !text.trim()) return
    setState('sending')
    try {
      await onAsk(text.trim())
      setText('')
      setState('sent')
    } catch {
      // The field says so, and keeps the text.
      setState('failed')
    }
  }
  const type = (value: string) => {
    setText(value)
    if (state === 'sent') setState('idle')
  }
  return (
    <MwStack as="form" gap={2} aria-label="Ask for a change to memory" onSubmit={event => void submit(event)}>
      <Field disabled={isSending} invalid={state === 'failed'}>
        <MwFieldLabel>Tell the coordinator what to change or remove</MwFieldLabel>
        <MwRow gap={2} wrap={false}>
          <MwStack grow>
            <Input name="change" placeholder="Tell the coordinator what to update" value={text} onValueChange={type} />
          </MwStack>
          <Button type="submit" size="icon" variant="outline" aria-label="Send" disabled={isSending || !text.trim()}>
            <MwIcon name="send" />
          </Button>
        </MwRow>
        {state === 'failed' && <MwFieldError>Couldn’t send that. Your text is kept.</MwFieldError>}
      </Field>
      {state === 'sent' && (
        <Text role="status" muted>
          Sent to the coordinator.
        </Text>
      )}
    </MwStack>
  )
}
