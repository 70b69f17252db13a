import { useSyncExternalStore } from 'react'
import { storedChoice } from './stored-choice.ts'

export const skinTones = ['none', 'light', 'medium-light', 'medium', 'medium-dark', 'dark'] as const
export type SkinTone = (typeof skinTones)[number]

const chosen = storedChoice(
  'quorvex/emoji-skin-tone',
  (stored): SkinTone => skinTones.find(tone => tone === stored) ?? 'none',
)

export const readSkinTone = chosen.get
export const setSkinTone = chosen.set

export const useSkinTone = (): SkinTone => useSyncExternalStore(chosen.subscribe, chosen.get)
