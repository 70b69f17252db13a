import { MwStack } from '#design/layout/stacks.tsx'
import { useVoiceSettingsProps } from '#src/voice/settings/use-voice-settings-props.tsx'
import { VoiceSettingsBody } from '#src/voice/settings/voice-settings-body.tsx'
import type { UserPageProps } from '../settings-page-props.ts'

export const VoicePage = ({ workspace }: UserPageProps) => (
  <MwStack gap={8} data-setting="voice">
    <VoiceSettingsBody {...useVoiceSettingsProps(workspace.voice, true)} />
  </MwStack>
)
