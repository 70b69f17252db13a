import { type SubmitEvent, useState } from 'react'
import { Input } from '#design/fields/input.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { Text } from '#design/type/text.tsx'
import { failureMessage } from '#src/backend/failure-message.ts'
import { FormError, FormHint } from '#src/forms/form-notes.tsx'
import { SubmitButton } from '#src/forms/submit-button.tsx'
import { useBusy } from '#src/forms/use-busy.ts'
import { counted } from '#src/lib/counted.ts'
import { isEmail } from '#src/lib/is-email.ts'

type InviteAnswer = { readonly sent: number; readonly skipped: number }

export type BotInviteFormProps = {
  /** The bot's. */
  readonly name: string
  readonly onInvite: (emails: readonly string[]) => Promise<InviteAnswer>
}

/** E-mails a shared bot to friends. */
export function BotInviteForm({ name, onInvite }: BotInviteFormProps) {
  const [typed, setTyped] = useState<readonly [string, string]>(['', ''])
  const [error, setError] = useState('')
  const [answer, setAnswer] = useState<InviteAnswer>()
  const emails = typed.map(text => text.trim()).filter(Boolean)

  const [isBusy, invite] = useBusy(async () => {
    const wrong = emails.find(email => !isEmail(email))
    setAnswer(undefined)
    setError(wrong === undefined ? '' : `${wrong} doesn't look like an email.`)
    if (wrong !== undefined) return
    try {
      setAnswer(await onInvite(emails))
      setTyped(['', ''])
    } catch (failure) {
      setError(failureMessage(failure, "Couldn't send the invitations. Try again."))
    }
  })
  const submit = (event: SubmitEvent) => {
    event.preventDefault()
    if (emails.length > 0) void invite()
  }
  const type = (index: number, text: string) => {
    setTyped(([first, second]) => (index === 0 ? [text, second] : [first, text]))
    setError('')
    setAnswer(undefined)
  }
  return (
    <MwStack as="form" gap={3} aria-label={`Share ${name} with friends`} noValidate onSubmit={submit}>
      <MwStack gap={2}>
        {typed.map((text, index) => (
          <Input
            key={index}
            type="email"
            inputMode="email"
            autoComplete="off"
            spellCheck={false}
            aria-label={`Friend's email ${index + 1}`}
            placeholder="sam@example.com"
            disabled={isBusy}
            value={text}
            onValueChange={next => type(index, next)}
          />
        ))}
      </MwStack>
      <FormError>{error}</FormError>
      {answer && (
        <MwRow role="status" gap={1}>
          <MwIcon name="check" size="small" weight="bold" />
          <Text>{answerText(answer)}</Text>
        </MwRow>
      )}
      <MwRow justify="between" gap={3} wrap={false}>
        <FormHint>One email each, with the bot's link. No account details are shared.</FormHint>
        <SubmitButton
          variant="outline"
          busy={isBusy}
          disabled={emails.length === 0}
          data-agent-confirm="Sends these invitations as you"
        >
          {isBusy ? 'Sending…' : 'Send'}
        </SubmitButton>
      </MwRow>
    </MwStack>
  )
}

function answerText({ sent, skipped }: InviteAnswer): string {
  const done = sent > 0 ? `Sent to ${counted(sent, 'person', 'people')}.` : 'Nothing new to send.'
  return skipped > 0
    ? `${done} ${counted(skipped, 'person', 'people')} had this invitation already or couldn't be reached.`
    : done
}
