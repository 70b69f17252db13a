import * as stylex from '@stylexjs/stylex'
import { colorTokens } from '#design/tokens/tokens.stylex.ts'

export const TONES = ['neutral', 'success', 'warning', 'destructive', 'accent'] as const
export const CHANGE_TONES = ['neutral', 'success', 'warning', 'destructive'] as const
export const BADGE_VARIANTS = ['secondary', 'success', 'warning', 'destructive'] as const

const tones = stylex.create({
  neutral: { color: colorTokens.textMuted },
  success: { color: colorTokens.textSuccess },
  warning: { color: colorTokens.textWarning },
  destructive: { color: colorTokens.textDestructive },
  accent: { color: colorTokens.textAccent },
})

/** The class of text or an icon in the colour of its tone. */
export const toneClass = (tone: keyof typeof tones): string => stylex.props(tones[tone]).className ?? ''
