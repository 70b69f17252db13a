import * as stylex from '@stylexjs/stylex'
import { colorTokens } from '#design/tokens/tokens.stylex.ts'

const styles = stylex.create({ live: { color: colorTokens.textAccent }, quiet: { color: colorTokens.textMuted } })

/** Icons stand out only while something happens. */
export const toneClass = (isLive: boolean) => stylex.props(isLive ? styles.live : styles.quiet).className
