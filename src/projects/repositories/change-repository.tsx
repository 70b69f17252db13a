import { Button } from '#design/button/button.tsx'
import { CancelButton } from '#src/forms/cancel-button.tsx'
import { FormError } from '#src/forms/form-notes.tsx'
import { QuestionDialog } from '#src/forms/question-dialog.tsx'
import { useDialogWork } from '#src/forms/use-dialog-work.ts'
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
  const { isBusy, error, run } = useDialogWork(onChange, {
    failure: 'Couldn’t change the repository. Try again.',
    onClose,
  })
  return (
    <QuestionDialog
      title="Change the repository?"
      description={`This project’s code is kept in step with ${from}. Changing to ${to} stops that. Nothing is copied to or from ${to} until you choose to keep it in step.`}
      details={<FormError>{error}</FormError>}
      onClose={onClose}
    >
      <CancelButton busy={isBusy} label={`Keep ${shortRepositoryName(from)}`} onClick={onClose} />
      <Button disabled={isBusy} data-agent-confirm="Unlinks this repository" onClick={() => void run()}>
        Change to {shortRepositoryName(to)}
      </Button>
    </QuestionDialog>
  )
}
