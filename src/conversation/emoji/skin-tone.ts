import { storedChoice } from './stored-choice.ts'
import { useStore } from '#src/lib/use-store.ts'

export const skinTones = ['none', 'light', 'medium-light', 'medium', 'medium-dark', 'dark'] as const
export type SkinTone = (typeof skinTones)[number]

const chosen = storedChoice(
  'quorvex/emoji-skin-tone',
  (stored): SkinTone => skinTones.find(tone => tone === stored) ?? 'none',
)

export const readSkinTone = chosen.get
export const setSkinTone = chosen.set

export const useSkinTone = (): SkinTone => useStore(chosen)
