import { useState } from 'react'
import { Button, OutlineButton, QuietButton } from '#design/button/button.tsx'
import { AlertDialogClose } from '#kit/overlays/dialog/dialog-parts.tsx'
import { QuestionDialog } from '#src/forms/question-dialog.tsx'

type DismissBotProps = { readonly name: string; readonly onDismiss: () => Promise<void> }

/** Sends a bot away, once that is confirmed. */
export function DismissBot({ name, onDismiss }: DismissBotProps) {
  const [isAsking, setAsking] = useState(false)
  return (
    <>
      <QuietButton tone="destructive" onClick={() => setAsking(true)}>
        Dismiss
      </QuietButton>
      {isAsking && (
        <QuestionDialog
          title={`Dismiss ${name}?`}
          description="It leaves the channel, and its sandbox, files and previews are deleted. This can't be undone."
          onClose={() => setAsking(false)}
        >
          <AlertDialogClose render={<OutlineButton />}>Cancel</AlertDialogClose>
          <AlertDialogClose
            render={
              <Button
                variant="destructive"
                data-agent-confirm={`Dismisses ${name}: it leaves the channel, and its sandbox, files and previews are deleted.`}
              />
            }
            onClick={() => void onDismiss()}
          >
            Dismiss
          </AlertDialogClose>
        </QuestionDialog>
      )}
    </>
  )
}
