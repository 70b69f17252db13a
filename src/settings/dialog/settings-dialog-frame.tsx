import { Dialog } from '#design/overlays/dialog.tsx'
import { DialogDescription } from '#kit/overlays/dialog/dialog-parts.tsx'
import * as stylex from '@stylexjs/stylex'
import { visuallyHidden } from '#design/type/text-styles.ts'
import { SettingsLayout, type SettingsLayoutProps } from './settings-layout.tsx'

type SettingsDialogFrameProps = SettingsLayoutProps & {
  readonly open: boolean
  readonly onOpenChange: (open: boolean) => void
}

export const SettingsDialogFrame = ({ open, onOpenChange, ...layout }: SettingsDialogFrameProps) => (
  <Dialog
    open={open}
    onOpenChange={next => onOpenChange(next)}
    size="large"
    flush
    aria-label="Settings"
    data-follow-ignore=""
  >
    <DialogDescription {...stylex.props(visuallyHidden)}>
      Your settings, your bots and the server you’re in.
    </DialogDescription>
    <SettingsLayout {...layout} />
  </Dialog>
)
