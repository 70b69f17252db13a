import { useState } from 'react'
import { InboxPopover } from '#src/channels/inbox/inbox-popover.tsx'
import type { WorkspaceState } from './workspace-state.ts'

type InboxButtonProps = {
  readonly workspace: Pick<WorkspaceState, 'openFromInbox' | 'onOpenSourceMessage'>
  /** Ends the dialog that the button is in. */
  readonly onLeave: () => void
}

export function InboxButton({ workspace, onLeave }: InboxButtonProps) {
  const [isOpen, setOpen] = useState(false)
  return (
    <InboxPopover
      open={isOpen}
      onOpenChange={setOpen}
      onOpen={target => {
        if ('room' in target) workspace.openFromInbox(target)
        else workspace.onOpenSourceMessage(target)
        onLeave()
      }}
    />
  )
}
