import * as stylex from '@stylexjs/stylex'
import { cornerTokens, spaceTokens, strokeTokens } from '../tokens/tokens.stylex.ts'

const OUTER = `var(--mw-card-outer-radius, ${cornerTokens.cornerWindow})`
const BORDER = `var(--mw-base-border, ${strokeTokens.widthHairline})`
/** Keeps a card's corners concentric with those of the frame around it. */
const CARD_CORNER = `calc(${OUTER} - ${spaceTokens.size1_5} - ${BORDER})`

export const cornerStyles = stylex.create({
  smooth: { cornerShape: 'superellipse(1.3)' },
  tile: {
    borderRadius: {
      default: cornerTokens.cornerMedium,
      '@supports (corner-shape: squircle)': cornerTokens.cornerFull,
    },
    cornerShape: 'squircle',
  },
  card: { borderRadius: CARD_CORNER },
  cardTop: { borderStartEndRadius: CARD_CORNER, borderStartStartRadius: CARD_CORNER },
  handleInset: { '--mw-split-handle-inset': CARD_CORNER },
})
