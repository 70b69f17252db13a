import { useSyncExternalStore } from 'react'
import { openSettings } from '#src/navigation/settings-location.ts'
import { valueStore } from '#src/lib/value-store.ts'

const isOpen = valueStore(false)

export const useVoiceSettingsOpen = () => useSyncExternalStore(isOpen.subscribe, isOpen.get)
export const openVoiceSettings = () => isOpen.set(true)
export const closeVoiceSettings = () => isOpen.set(false)

export const openPushToTalkSettings = () => openSettings('shortcuts', 'push-to-talk')
export const openProfileSettings = () => openSettings('profile')
