import { Button } from '#design/button/button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { UnreadDot } from '#design/indicators/unread-dot.tsx'

type ProjectPanelToggleProps = {
  readonly open: boolean
  readonly onOpenChange: (open: boolean) => void
  readonly waiting?: number
}

/** Shows or hides the project beside its chat. */
export function ProjectPanelToggle({ open, onOpenChange, waiting = 0 }: ProjectPanelToggleProps) {
  const title = open ? 'Hide project panel' : 'Show project panel'
  return (
    <Button
      variant="ghost"
      size="icon-small"
      aria-pressed={open}
      aria-label={waiting > 0 ? `${title}, ${waiting} waiting on you` : title}
      title={title}
      onClick={() => onOpenChange(!open)}
    >
      <MwIcon name="sidebar" />
      {waiting > 0 && <UnreadDot size="small" placement="corner" label={null} />}
    </Button>
  )
}
