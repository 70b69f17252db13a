import { AlertDialogRoot } from '#kit/overlays/dialog/dialog-parts.tsx'
import { Button } from '#design/button/button.tsx'
import { MwButtonSpinner } from '#design/button/button-spinner.tsx'
import {
  MwAlertDialogContent,
  MwAlertDialogDescription,
  MwAlertDialogFooter,
  MwAlertDialogHeader,
  MwAlertDialogTitle,
} from '#design/overlays/alert-dialog.tsx'

type DeleteViewProps = {
  readonly title: string
  readonly open: boolean
  readonly busy: boolean
  readonly onDelete: (byAgent: boolean) => Promise<void>
  readonly onClose: () => void
}

export const DeleteViewDialog = ({ title, open, busy, onDelete, onClose }: DeleteViewProps) => (
  <AlertDialogRoot open={open} onOpenChange={isOpen => !isOpen && !busy && onClose()}>
    <MwAlertDialogContent>
      <MwAlertDialogHeader>
        <MwAlertDialogTitle>{`Delete ${title}?`}</MwAlertDialogTitle>
        <MwAlertDialogDescription>
          This removes the saved view. Running resources stay as they are.
        </MwAlertDialogDescription>
      </MwAlertDialogHeader>
      <MwAlertDialogFooter>
        <Button variant="outline" disabled={busy} onClick={onClose}>
          Keep view
        </Button>
        <Button
          variant="destructive"
          disabled={busy}
          data-agent-confirm="Delete this saved view?"
          onClick={(_, { source }) => onDelete(source === 'agent')}
        >
          <MwButtonSpinner />
          Delete saved view
        </Button>
      </MwAlertDialogFooter>
    </MwAlertDialogContent>
  </AlertDialogRoot>
)
