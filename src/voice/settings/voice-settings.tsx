import * as stylex from '@stylexjs/stylex'
import type { ComponentProps } from 'react'
import { DialogHeading, MwDialogBody } from '#design/overlays/dialog-parts.tsx'
import { Dialog } from '#design/overlays/dialog.tsx'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { closeVoiceSettings, useVoiceSettingsOpen } from '#src/host/voice-settings.ts'
import type { GateMeter } from './mic-level-meter.tsx'
import { useVoiceSettingsProps } from './use-voice-settings-props.tsx'
import { VoiceSettingsBody, type VoiceSettingsProps } from './voice-settings-body.tsx'

/** The dialog that opens from a call, a problem or the menu. */
export function VoiceSettings({ voice }: ComponentProps<typeof GateMeter>) {
  const isOpen = useVoiceSettingsOpen()
  const settings = useVoiceSettingsProps(voice, isOpen)
  const onOpenChange = (open: boolean) => {
    if (!open) closeVoiceSettings()
  }
  return <VoiceSettingsDialog open={isOpen} onOpenChange={onOpenChange} {...settings} />
}

type DialogProps = VoiceSettingsProps & {
  readonly open: boolean
  readonly onOpenChange: (open: boolean) => void
}

export const VoiceSettingsDialog = ({ open, onOpenChange, ...settings }: DialogProps) => (
  <Dialog
    open={open}
    onOpenChange={next => onOpenChange(next)}
    size="wide"
    initialFocus="content" // on the first list, a letter would choose another microphone
    {...stylex.props(styles.dialog)}
  >
    <DialogHeading title="Voice settings">Saved on this computer and used every time you join voice.</DialogHeading>
    <MwDialogBody {...stylex.props(styles.body)}>
      <VoiceSettingsBody {...settings} />
    </MwDialogBody>
  </Dialog>
)

const styles = stylex.create({
  dialog: { maxHeight: '85dvh' },
  body: { gap: spaceTokens.size6 },
})
