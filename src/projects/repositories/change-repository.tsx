import { useState } from 'react'
import { Button } from '#design/button/button.tsx'
import { failureMessage } from '#src/backend/failure-message.ts'
import { FormError } from '#src/forms/form-notes.tsx'
import { QuestionDialog } from '#src/forms/question-dialog.tsx'
import { useBusy } from '#src/forms/use-busy.ts'
import { shortRepositoryName } from '../rows/work-rows.ts'

type ChangeRepositoryProps = {
  /** Full names. */
  readonly from: string
  readonly to: string
  readonly onChange: () => Promise<void>
  readonly onClose: () => void
}

/** Asks before a project's code stops being kept in step with its repository. */
export function ChangeRepository({ from, to, onChange, onClose }: ChangeRepositoryProps) {
  const [error, setError] = useState('')
  const [isBusy, change] = useBusy(async () => {
    setError('')
    try {
      await onChange()
      onClose()
    } catch (failure) {
      setError(failureMessage(failure, 'Couldn’t change the repository. Try again.'))
    }
  })
  return (
    <QuestionDialog
      title="Change the repository?"
      description={`This project’s code is kept in step with ${from}. Changing to ${to} stops that. Nothing is copied to or from ${to} until you choose to keep it in step.`}
      details={<FormError>{error}</FormError>}
      onClose={() => !isBusy && onClose()}
    >
      <Button variant="outline" disabled={isBusy} onClick={onClose}>
        Keep {shortRepositoryName(from)}
      </Button>
      <Button disabled={isBusy} onClick={() => void change()}>
        Change to {shortRepositoryName(to)}
      </Button>
    </QuestionDialog>
  )
}
