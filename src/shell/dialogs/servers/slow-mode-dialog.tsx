import { Button } from '#design/button/button.tsx'
import { MwGrid } from '#design/layout/stacks.tsx'
import { DialogHeading } from '#design/overlays/dialog-parts.tsx'
import { OpenDialog } from '#design/overlays/dialog.tsx'
import { useBusy } from '#src/forms/use-busy.ts'

/** How long a member may have to wait between two messages. */
export const slowModeSteps = [
  { seconds: 0, label: 'Off' },
  { seconds: 5, label: '5 seconds' },
  { seconds: 10, label: '10 seconds' },
  { seconds: 30, label: '30 seconds' },
  { seconds: 60, label: '1 minute' },
  { seconds: 300, label: '5 minutes' },
  { seconds: 900, label: '15 minutes' },
  { seconds: 3600, label: '1 hour' },
] as const

type SlowModeDialogProps = {
  readonly channel: string
  /** In seconds. */
  readonly current: number
  readonly onPick: (seconds: number) => unknown
  readonly onClose: () => void
}

export function SlowModeDialog({ channel, current, onPick, onClose }: SlowModeDialogProps) {
  const [isBusy, pick] = useBusy(async (seconds: number) => {
    await onPick(seconds)
    onClose()
  })
  return (
    <OpenDialog onClose={onClose} initialFocus="[aria-pressed=true]">
      <DialogHeading title={`Slow mode in #${channel}`}>
        How long a member waits between their messages here. The owner, admins and moderators don't wait.
      </DialogHeading>
      <MwGrid columns={2}>
        {slowModeSteps.map(({ seconds, label }) => (
          <Button
            key={seconds}
            variant={seconds === current ? 'primary' : 'outline'}
            aria-pressed={seconds === current}
            disabled={isBusy}
            onClick={() => void pick(seconds)}
          >
            {label}
          </Button>
        ))}
      </MwGrid>
    </OpenDialog>
  )
}
