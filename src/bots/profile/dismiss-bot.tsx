import { useState } from 'react'
import { Button } from '#design/button/button.tsx'
import {
  MwAlertDialogContent,
  MwAlertDialogDescription,
  MwAlertDialogFooter,
  MwAlertDialogHeader,
  MwAlertDialogTitle,
} from '#design/overlays/alert-dialog.tsx'
import { AlertDialogClose, AlertDialogRoot } from '#kit/overlays/dialog/dialog-parts.tsx'

type DismissBotProps = { readonly name: string; readonly onDismiss: () => Promise<void> }

/** Sends a bot away, once that is confirmed. */
export function DismissBot({ name, onDismiss }: DismissBotProps) {
  const [isAsking, setAsking] = useState(false)
  return (
    <>
      <Button type="button" variant="ghost" size="small" tone="destructive" onClick={() => setAsking(true)}>
        Dismiss
      </Button>
      <AlertDialogRoot open={isAsking} onOpenChange={setAsking}>
        <MwAlertDialogContent>
          <MwAlertDialogHeader>
            <MwAlertDialogTitle>{`Dismiss ${name}?`}</MwAlertDialogTitle>
            <MwAlertDialogDescription>
              It leaves the channel, and its sandbox, files and previews are deleted. This can't be undone.
            </MwAlertDialogDescription>
          </MwAlertDialogHeader>
          <MwAlertDialogFooter>
            <AlertDialogClose render={<Button variant="outline" />}>Cancel</AlertDialogClose>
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
          </MwAlertDialogFooter>
        </MwAlertDialogContent>
      </AlertDialogRoot>
    </>
  )
}
