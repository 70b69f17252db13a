import { type ReactNode, useState } from 'react'
import { Button, OutlineButton } from '#design/button/button.tsx'
import { AlertDialogClose } from '#kit/overlays/dialog/dialog-parts.tsx'
import { QuestionDialog } from '#src/forms/question-dialog.tsx'

type ConfirmRequest = {
  readonly title: string
  readonly body: ReactNode
  /** On the button. */
  readonly action: string
  readonly run: () => unknown
}

/** Asks before a step that can't be taken back: the element goes into the page, the function asks. */
export function useConfirmDialog(): readonly [element: ReactNode, ask: (request: ConfirmRequest) => void] {
  const [request, setRequest] = useState<ConfirmRequest>()
  const element = request && (
    <QuestionDialog title={request.title} description={request.body} onClose={() => setRequest(undefined)}>
      <AlertDialogClose render={<OutlineButton />}>Cancel</AlertDialogClose>
      <AlertDialogClose
        render={<Button data-agent-confirm="This can't be undone." />}
        onClick={() => void request.run()}
      >
        {request.action}
      </AlertDialogClose>
    </QuestionDialog>
  )
  return [element, setRequest]
}
