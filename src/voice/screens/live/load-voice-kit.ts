import { lateScreen } from '#design/states/late-screen.tsx'

/** Most windows never show a call, so its screens come with the first one. */
export const loadVoiceKit = () => import('./voice-kit.ts')

export const LateCall = lateScreen(async () => (await loadVoiceKit()).KitCall)
export const LateCallRow = lateScreen(async () => (await loadVoiceKit()).KitCallRow)
export const LateStream = lateScreen(async () => (await loadVoiceKit()).KitStream)
export const LateCamera = lateScreen(async () => (await loadVoiceKit()).KitCamera)
export const LateSpeaking = lateScreen(async () => (await loadVoiceKit()).KitSpeaking)
