import type { ReactNode } from 'react'
import { Button, type ButtonProps, OutlineButton } from '#design/button/button.tsx'
import {
  MwAlertDialogContent,
  MwAlertDialogDescription,
  MwAlertDialogFooter,
  MwAlertDialogHeader,
  MwAlertDialogTitle,
} from '#design/overlays/alert-dialog.tsx'
import { AlertDialogClose, AlertDialogRoot, AlertDialogTrigger } from '#kit/overlays/dialog/dialog-parts.tsx'

type ConfirmActionProps = {
  readonly label: string
  readonly title: string
  readonly description: string
  /** What happens, on the button: "Delete card". */
  readonly action: string
  /** The dialog doesn't wait for it: a failure shows beside the button. */
  readonly onConfirm: () => void
  readonly triggerVariant?: ButtonProps['variant']
  readonly actionVariant?: ButtonProps['variant']
  readonly children?: ReactNode
}

/** A button that asks before it acts. */
export function ConfirmAction(props: ConfirmActionProps) {
  const { label, title, description, action, onConfirm, children } = props
  const { triggerVariant = 'destructive', actionVariant = 'destructive' } = props
  const tone = triggerVariant === 'ghost' ? 'muted' : undefined
  return (
    <AlertDialogRoot>
      <AlertDialogTrigger render={<Button size="small" variant={triggerVariant} tone={tone} />}>
        {label}
      </AlertDialogTrigger>
      <MwAlertDialogContent>
        <MwAlertDialogHeader>
          <MwAlertDialogTitle>{title}</MwAlertDialogTitle>
          <MwAlertDialogDescription>{description}</MwAlertDialogDescription>
        </MwAlertDialogHeader>
        {children}
        <MwAlertDialogFooter>
          <AlertDialogClose render={<OutlineButton />}>Keep it</AlertDialogClose>
          <AlertDialogClose
            render={
              <Button variant={actionVariant} data-agent-confirm={`${title} ${description}`} onClick={onConfirm} />
            }
          >
            {action}
          </AlertDialogClose>
        </MwAlertDialogFooter>
      </MwAlertDialogContent>
    </AlertDialogRoot>
  )
}
