import * as stylex from '@stylexjs/stylex'
import { tintScopeTheme } from '#design/tokens/themes.ts'
import { colorTokens } from '#design/tokens/tokens.stylex.ts'
import { hasBrandColor } from './connector-brands.ts'

/** Tints an element that has the `connectorBrandStyle` of this link. */
export const brandTile = (url: string): string | undefined => (hasBrandColor(url) ? tinted : undefined)

const styles = stylex.create({ tinted: { backgroundColor: colorTokens.backgroundTintDataFaint } })
const { className: tinted } = stylex.props(tintScopeTheme, styles.tinted)
