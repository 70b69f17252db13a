import * as stylex from '@stylexjs/stylex'
import { colorTokens, cornerTokens, motionTokens, spaceTokens, strokeTokens } from '../tokens/tokens.stylex.ts'

const HOVERED = ':is(:hover, [data-preview~="hover"])'

/** A card in a list that is one button, with lines of text below each other. */
export const cardButton = stylex.create({
  card: {
    backgroundColor: { default: colorTokens.backgroundRaised, [HOVERED]: colorTokens.backgroundNeutralTint },
    borderColor: colorTokens.borderDefault,
    borderRadius: cornerTokens.cornerLarge,
    borderStyle: 'solid',
    borderWidth: strokeTokens.widthHairline,
    color: colorTokens.textDefault,
    cursor: 'pointer',
    display: 'flex',
    flexDirection: 'column',
    gap: spaceTokens.size1_5,
    margin: 0,
    minWidth: 0,
    padding: spaceTokens.size3,
    textAlign: 'start',
    transitionDuration: motionTokens.durationFast,
    transitionProperty: 'background-color, border-color',
    width: '100%',
  },
  current: { borderColor: colorTokens.borderAccent },
})
