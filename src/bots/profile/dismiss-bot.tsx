import { useState } from 'react'
import { Button, OutlineButton, QuietButton } from '#design/button/button.tsx'
import { AlertDialogClose } from '#kit/overlays/dialog/dialog-parts.tsx'
import { QuestionDialog } from '#src/forms/question-dialog.tsx'

type DismissBotProps = {
  readonly name: string
  /** It is in other channels too, and leaves them all. */
  readonly leavesAll?: boolean
  readonly onDismiss: () => Promise<void>
}

/** Sends a bot away, once that is confirmed. */
export function DismissBot({ name, leavesAll = false, onDismiss }: DismissBotProps) {
  const [isAsking, setAsking] = useState(false)
  const left = leavesAll ? 'all its channels' : 'the channel'
  return (
    <>
      <QuietButton tone="destructive" onClick={() => setAsking(true)}>
        Dismiss
      </QuietButton>
      {isAsking && (
        <QuestionDialog
          title={`Dismiss ${name}?`}
          description={`It leaves ${left}, and its sandbox, files and previews are deleted. This can't be undone.`}
          onClose={() => setAsking(false)}
        >
          <AlertDialogClose render={<OutlineButton />}>Cancel</AlertDialogClose>
          <AlertDialogClose
            render={
              <Button
                variant="destructive"
                data-agent-confirm={`Dismisses ${name}: it leaves ${left}, and its sandbox, files and previews are deleted.`}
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
