import type { ReactNode } from 'react'
import {
  MwAlertDialogContent,
  MwAlertDialogDescription,
  MwAlertDialogFooter,
  MwAlertDialogHeader,
  MwAlertDialogTitle,
} from '#design/overlays/alert-dialog.tsx'
import { AlertDialogRoot } from '#kit/overlays/dialog/dialog-parts.tsx'

type QuestionDialogProps = {
  readonly title: ReactNode
  readonly description: ReactNode
  /** What else is good to know. */
  readonly details?: ReactNode
  readonly onClose: () => void
  /** The answers, as buttons. An `AlertDialogClose` closes the question too. */
  readonly children: ReactNode
}

/** A question that has to be answered before anything else. */
export const QuestionDialog = ({ title, description, details, onClose, children }: QuestionDialogProps) => (
  <AlertDialogRoot open onOpenChange={open => !open && onClose()}>
    <MwAlertDialogContent>
      <MwAlertDialogHeader>
        <MwAlertDialogTitle>{title}</MwAlertDialogTitle>
        <MwAlertDialogDescription>{description}</MwAlertDialogDescription>
      </MwAlertDialogHeader>
      {details}
      <MwAlertDialogFooter>{children}</MwAlertDialogFooter>
    </MwAlertDialogContent>
  </AlertDialogRoot>
)
