import { Button, OutlineButton, SmallButton } from '#design/button/button.tsx'
import { Caption } from '#design/type/text.tsx'
import { AlertDialogRoot } from '#kit/overlays/dialog/dialog-parts.tsx'
import { MwRow } from '#design/layout/stacks.tsx'
import {
  MwAlertDialogContent,
  MwAlertDialogDescription,
  MwAlertDialogFooter,
  MwAlertDialogHeader,
  MwAlertDialogTitle,
} from '#design/overlays/alert-dialog.tsx'
import type { FormState } from '../form/view-form.ts'

type FormStatusProps = { readonly form: FormState; readonly busy: boolean; readonly onReload: () => void }

/** Which reading a person is editing, and the way to a newer one. */
export const FormStatus = ({ form, busy, onReload }: FormStatusProps) => (
  <MwRow gap={3}>
    <Caption as="p" role="status">
      {formText(form)}
    </Caption>
    {form.ready && (
      <SmallButton disabled={busy || form.loading || !form.latest} onClick={onReload}>
        Reload form
      </SmallButton>
    )}
  </MwRow>
)

function formText({ ready, loading, latest, baseline }: FormState): string {
  if (!ready) return loading ? 'Loading current form values…' : 'Open an item to start editing.'
  return latest === baseline
    ? 'Editing values from this reading.'
    : 'New readings are available. Your form and unsaved edits are kept.'
}

type ReloadProps = {
  readonly open: boolean
  readonly isWaiting: boolean
  readonly onReload: () => void
  readonly onClose: () => void
}

export const ReloadFormDialog = ({ open, isWaiting, onReload, onClose }: ReloadProps) => (
  <AlertDialogRoot open={open} onOpenChange={isOpen => !isOpen && onClose()}>
    <MwAlertDialogContent>
      <MwAlertDialogHeader>
        <MwAlertDialogTitle>Reload form?</MwAlertDialogTitle>
        <MwAlertDialogDescription>
          This replaces the form with the latest reading and discards unsaved edits.
        </MwAlertDialogDescription>
      </MwAlertDialogHeader>
      <MwAlertDialogFooter>
        <OutlineButton onClick={onClose}>Keep edits</OutlineButton>
        <Button
          disabled={isWaiting}
          data-agent-confirm="Discard unsaved form edits and load the latest reading."
          onClick={onReload}
        >
          Load latest values
        </Button>
      </MwAlertDialogFooter>
    </MwAlertDialogContent>
  </AlertDialogRoot>
)
