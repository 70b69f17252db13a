import { type ReactNode, useState } from 'react'
import { AlertDialogClose, AlertDialogRoot } from '#kit/overlays/dialog/dialog-parts.tsx'
import { Button } from '#design/button/button.tsx'
import {
  MwAlertDialogContent,
  MwAlertDialogDescription,
  MwAlertDialogFooter,
  MwAlertDialogHeader,
  MwAlertDialogTitle,
} from '#design/overlays/alert-dialog.tsx'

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
    <AlertDialogRoot open onOpenChange={open => !open && setRequest(undefined)}>
      <MwAlertDialogContent>
        <MwAlertDialogHeader>
          <MwAlertDialogTitle>{request.title}</MwAlertDialogTitle>
          <MwAlertDialogDescription>{request.body}</MwAlertDialogDescription>
        </MwAlertDialogHeader>
        <MwAlertDialogFooter>
          <AlertDialogClose render={<Button variant="outline" />}>Cancel</AlertDialogClose>
          <AlertDialogClose
            render={<Button data-agent-confirm="This can't be undone." />}
            onClick={() => void request.run()}
          >
            {request.action}
          </AlertDialogClose>
        </MwAlertDialogFooter>
      </MwAlertDialogContent>
    </AlertDialogRoot>
  )
  return [element, setRequest]
}
