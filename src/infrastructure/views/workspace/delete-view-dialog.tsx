import { Button } from '#design/button/button.tsx'
import { MwButtonSpinner } from '#design/button/button-spinner.tsx'
import { CancelButton } from '#src/forms/cancel-button.tsx'
import { FormError } from '#src/forms/form-notes.tsx'
import { QuestionDialog } from '#src/forms/question-dialog.tsx'
import { useDialogWork } from '#src/forms/use-dialog-work.ts'

type DeleteViewProps = {
  readonly title: string
  readonly onDelete: (byAgent: boolean) => Promise<void>
  readonly onClose: () => void
}

export function DeleteViewDialog({ title, onDelete, onClose }: DeleteViewProps) {
  const { isBusy, error, run } = useDialogWork(onDelete, { failure: 'Couldn’t remove this view.', onClose })
  return (
    <QuestionDialog
      title={`Delete ${title}?`}
      description="This removes the saved view. Running resources stay as they are."
      details={<FormError>{error}</FormError>}
      onClose={onClose}
    >
      <CancelButton busy={isBusy} label="Keep view" onClick={onClose} />
      <Button
        variant="destructive"
        disabled={isBusy}
        data-agent-confirm="Delete this saved view?"
        onClick={(_, { source }) => run(source === 'agent')}
      >
        <MwButtonSpinner />
        Delete saved view
      </Button>
    </QuestionDialog>
  )
}
