import { openSettings } from '#src/navigation/settings-location.ts'
import { useStore } from '#src/lib/use-store.ts'
import { valueStore } from '#src/lib/value-store.ts'

const isOpen = valueStore(false)

export const useVoiceSettingsOpen = () => useStore(isOpen)
export const openVoiceSettings = () => isOpen.set(true)
export const closeVoiceSettings = () => isOpen.set(false)

export const openPushToTalkSettings = () => openSettings('shortcuts', 'push-to-talk')
export const openProfileSettings = () => openSettings('profile')
