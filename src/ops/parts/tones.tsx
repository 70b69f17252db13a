import * as stylex from '@stylexjs/stylex'
import type { ComponentProps } from 'react'
import { MwStatusPillDot } from '#design/indicators/status-pill.tsx'
import { colorTokens } from '#design/tokens/tokens.stylex.ts'
import { Text } from '#design/type/text.tsx'

/** How good the news is. */
export type OpsTone = keyof typeof tones

type TonedTextProps = Pick<ComponentProps<typeof Text>, 'variant' | 'children'> & {
  readonly tone?: OpsTone | undefined
}

/** A text in the colour of its news. Numbers keep their places while they change. */
export const TonedText = ({ tone, variant, children }: TonedTextProps) => (
  <Text variant={variant} className={stylex.props(styles.figures, tone && tones[tone]).className}>
    {children}
  </Text>
)

export const ToneDot = ({ tone }: { readonly tone: OpsTone }) => (
  <MwStatusPillDot className={stylex.props(tones[tone]).className} />
)

const styles = stylex.create({ figures: { fontVariantNumeric: 'tabular-nums' } })

const tones = stylex.create({
  success: { color: colorTokens.textSuccess },
  warning: { color: colorTokens.textWarning },
  error: { color: colorTokens.textDestructive },
  info: { color: colorTokens.textInformation },
  muted: { color: colorTokens.textMuted },
})
