import { useState } from 'react'
import { MwButtonSpinner } from '#design/button/button-spinner.tsx'
import { Button, OutlineButton } from '#design/button/button.tsx'
import { HoldButton } from '#design/button/hold-button.tsx'
import { LinkButton } from '#design/button/link-button.tsx'
import { MwRow } from '#design/layout/stacks.tsx'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { FormError } from '#src/forms/form-notes.tsx'
import { QuestionDialog } from '#src/forms/question-dialog.tsx'
import { useBusy } from '#src/forms/use-busy.ts'
import type { ProjectDeletionCheck } from '#src/navigation/dialog-request.ts'
import { type ProjectDeletion, projectDeletionText } from './project-deletion.ts'

type DeleteProjectDialogProps = {
  readonly name: string
  /** What goes with it. Absent while it is found out. */
  readonly held?: ProjectDeletionCheck | 'failed'
  /** Finds it out again. */
  readonly onCheck: () => void
  readonly onDelete: (removeCode: boolean) => Promise<ProjectDeletion>
  readonly onCopyCode: () => void
  readonly onClose: () => void
}

const NOTHING: ProjectDeletionCheck = { ownCode: false, github: false, working: 0 }
const CONFIRMATION =
  "Deletes this project with its chat, threads, tickets, memory, files and code. This can't be undone."

/** Asks before a project goes, and tells what goes with it. */
export function DeleteProjectDialog(props: DeleteProjectDialogProps) {
  const { name, held, onCheck, onDelete, onCopyCode, onClose } = props
  const [failure, setFailure] = useState<'failed' | 'unreachable'>()
  const known = held === 'failed' ? undefined : held
  const { ownCode } = known ?? NOTHING
  const [isDeleting, remove] = useBusy(async () => {
    const result = await onDelete(ownCode)
    if (result === 'failed' || result === 'unreachable') return setFailure(result)
    tellEnd(result, name)
    onClose()
  })

  return (
    <QuestionDialog
      title={`Delete the project ${name}?`}
      description={
        held === 'failed'
          ? "Couldn't find out what is in it. Check your connection, then try again."
          : projectDeletionText(known ?? NOTHING, failure !== undefined)
      }
      details={
        <>
          <FormError>{failure && textOf(failure, name)}</FormError>
          {ownCode && !failure && !isDeleting && (
            <MwRow>
              <LinkButton onClick={onCopyCode}>Copy the code to GitHub first</LinkButton>
            </MwRow>
          )}
        </>
      }
      onClose={() => !isDeleting && onClose()}
    >
      <OutlineButton disabled={isDeleting} onClick={onClose}>
        {failure ? 'Close' : 'Cancel'}
      </OutlineButton>
      {held === 'failed' && <Button onClick={onCheck}>Try again</Button>}
      {isDeleting ? (
        <Button variant="destructive" disabled aria-busy>
          <MwButtonSpinner />
          Deleting…
        </Button>
      ) : (
        <HoldButton
          variant="destructive"
          disabled={!known}
          data-agent-confirm={CONFIRMATION}
          onHold={() => void remove()}
        >
          {failure ? 'Try again' : 'Hold to delete project'}
        </HoldButton>
      )}
    </QuestionDialog>
  )
}

const textOf = (failure: 'failed' | 'unreachable', name: string) =>
  failure === 'failed' ? `Couldn't delete all of ${name}.` : "Couldn't reach the server."

function tellEnd(result: 'done' | 'gone' | 'refused', name: string) {
  if (result === 'done') defaultToaster.success(`${name} was deleted.`)
  else if (result === 'gone') defaultToaster(`${name} was already deleted.`)
  else defaultToaster.error("You can't delete this project any more.")
}
