import * as stylex from '@stylexjs/stylex'
import { colorTokens, spaceTokens, strokeTokens } from '../tokens/tokens.stylex.ts'

const styles = stylex.create({
  rule: {
    backgroundClip: 'content-box',
    backgroundColor: { default: colorTokens.borderDefault, '@media (forced-colors: active)': 'CanvasText' },
    boxSizing: 'content-box',
    flexShrink: 0,
    height: strokeTokens.widthHairline,
    marginInline: `calc(${spaceTokens.size1} * -1)`,
    paddingBlock: spaceTokens.size1,
  },
})

/** The line between sections of a menu or a list of commands, from edge to edge. */
export const menuRule = styles.rule
