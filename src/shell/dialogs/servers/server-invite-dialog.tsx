import type { ComponentProps } from 'react'
import { backendUrl } from '#src/backend/backend.ts'
import { InviteDialog } from './invite-dialog.tsx'

type ServerInviteDialogProps = Omit<ComponentProps<typeof InviteDialog>, 'link' | 'onCopy'> & {
  /** Of the invite, once it is made. */
  readonly code?: string
  readonly onCopied: () => void
}

/** Shows an invite as the link that others can open. */
export const ServerInviteDialog = ({ code, onCopied, ...rest }: ServerInviteDialogProps) => (
  <InviteDialog
    {...rest}
    link={code && new URL(backendUrl(`/i/${code}`), location.href).href}
    onCopy={async link => {
      await navigator.clipboard.writeText(link)
      onCopied()
    }}
  />
)
