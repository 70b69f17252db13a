import { DialogHeading } from '#design/overlays/dialog-parts.tsx'
import { OpenDialog } from '#design/overlays/dialog.tsx'
import { InviteLinkRow } from '#src/places/servers/invite-link-row.tsx'

type ResetCodeDialogProps = {
  readonly name: string
  /** Absent while it is made. */
  readonly code?: string
  readonly onCopy: (code: string) => Promise<unknown>
  readonly onClose: () => void
}

/** Shows the code by which a member can choose a new password. */
export const ResetCodeDialog = ({ name, code, onCopy, onClose }: ResetCodeDialogProps) => (
  <OpenDialog onClose={onClose} data-agent-hidden="" initialFocus="[data-copy]">
    <DialogHeading title={`Reset code for ${name}`}>
      Send {name} this code in a message or a call. They type it under "Forgot password?" on the sign-in screen and pick
      a new password. It works once, for a day.
    </DialogHeading>
    <InviteLinkRow label="Reset code" value={code} onCopy={onCopy} />
  </OpenDialog>
)
