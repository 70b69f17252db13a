import * as stylex from '@stylexjs/stylex'
import { spaceTokens } from '../tokens/tokens.stylex.ts'

/** The distances of layouts: steps of the scale, or named after what they keep apart. */
export type Space = keyof typeof gaps

export type SpacingProps = {
  readonly gap?: Space
  readonly padding?: Space
  readonly paddingInline?: Space
  readonly paddingBlock?: Space
}

/** Later styles win: the paddings of one axis over that of all sides. */
export const spacing = ({ gap = 2, padding, paddingInline, paddingBlock }: SpacingProps) => [
  gaps[gap],
  padding !== undefined && paddings[padding],
  paddingInline !== undefined && inlinePaddings[paddingInline],
  paddingBlock !== undefined && blockPaddings[paddingBlock],
]

const gaps = stylex.create({
  0: { gap: 0 },
  1: { gap: spaceTokens.size1 },
  2: { gap: spaceTokens.size2 },
  3: { gap: spaceTokens.size3 },
  4: { gap: spaceTokens.size4 },
  6: { gap: spaceTokens.size6 },
  8: { gap: spaceTokens.size8 },
  '0.5': { gap: spaceTokens.size0_5 },
  '1.5': { gap: spaceTokens.size1_5 },
  pair: { gap: spaceTokens.gapPair },
  section: { gap: spaceTokens.gapSection },
})

const paddings = stylex.create({
  0: { padding: 0 },
  1: { padding: spaceTokens.size1 },
  2: { padding: spaceTokens.size2 },
  3: { padding: spaceTokens.size3 },
  4: { padding: spaceTokens.size4 },
  6: { padding: spaceTokens.size6 },
  8: { padding: spaceTokens.size8 },
  '0.5': { padding: spaceTokens.size0_5 },
  '1.5': { padding: spaceTokens.size1_5 },
  pair: { padding: spaceTokens.gapPair },
  section: { padding: spaceTokens.gapSection },
})

const inlinePaddings = stylex.create({
  0: { paddingInline: 0 },
  1: { paddingInline: spaceTokens.size1 },
  2: { paddingInline: spaceTokens.size2 },
  3: { paddingInline: spaceTokens.size3 },
  4: { paddingInline: spaceTokens.size4 },
  6: { paddingInline: spaceTokens.size6 },
  8: { paddingInline: spaceTokens.size8 },
  '0.5': { paddingInline: spaceTokens.size0_5 },
  '1.5': { paddingInline: spaceTokens.size1_5 },
  pair: { paddingInline: spaceTokens.gapPair },
  section: { paddingInline: spaceTokens.gapSection },
})

const blockPaddings = stylex.create({
  0: { paddingBlock: 0 },
  1: { paddingBlock: spaceTokens.size1 },
  2: { paddingBlock: spaceTokens.size2 },
  3: { paddingBlock: spaceTokens.size3 },
  4: { paddingBlock: spaceTokens.size4 },
  6: { paddingBlock: spaceTokens.size6 },
  8: { paddingBlock: spaceTokens.size8 },
  '0.5': { paddingBlock: spaceTokens.size0_5 },
  '1.5': { paddingBlock: spaceTokens.size1_5 },
  pair: { paddingBlock: spaceTokens.gapPair },
  section: { paddingBlock: spaceTokens.gapSection },
})
