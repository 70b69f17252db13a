import * as stylex from '@stylexjs/stylex'
import { materialTokens, shadowTokens } from '../tokens/component-tokens.stylex.ts'
import {
  colorTokens,
  cornerTokens,
  dimensionTokens,
  motionTokens,
  spaceTokens,
  strokeTokens,
} from '../tokens/tokens.stylex.ts'

const CARD_BACKGROUND = 'var(--mw-component-card-color-background-default)'

const COVERED = ':has(> [data-slot="card-cover"])'
const padded = (block: string, inline: string) => ({
  paddingBlockEnd: block,
  paddingBlockStart: { default: block, [COVERED]: 0 },
  paddingInline: inline,
})

export const cards = stylex.create({
  card: {
    ...padded(spaceTokens.size3, '0'),
    '--mw-inner-radius': 'initial',
    backgroundColor: CARD_BACKGROUND,
    borderRadius: cornerTokens.cornerLarge,
    // Its edge is a shadow, which forced colours take away.
    borderStyle: { default: 'none', '@media (forced-colors: active)': 'solid' },
    borderWidth: strokeTokens.widthHairline,
    boxShadow: shadowTokens.elevationEdge,
    boxSizing: 'border-box',
    color: 'var(--mw-component-card-color-text-default)',
    display: 'flex',
    flexDirection: 'column',
    gap: spaceTokens.size2,
    maxWidth: '100%',
    minWidth: 0,
    overflowWrap: 'anywhere',
    position: { default: null, ':has([data-slot="card-trigger"])': 'relative' },
  },
  flat: { boxShadow: 'none' },
  glass: { boxShadow: `${shadowTokens.elevationEdge}, ${shadowTokens.elevationMedium}` },
  placeholder: {
    backgroundColor: 'transparent',
    borderColor: colorTokens.borderDefault,
    borderStyle: 'dashed',
    borderWidth: strokeTokens.widthHairline,
    boxShadow: 'none',
  },
  soft: {
    ...padded(spaceTokens.size4, spaceTokens.size1),
    backgroundColor: colorTokens.backgroundPanel,
    borderRadius: cornerTokens.cornerExtraLarge,
    boxShadow: 'none',
  },
})

export const paddings = stylex.create({
  none: padded('0', '0'),
  small: padded(spaceTokens.size3, spaceTokens.size3),
  large: padded(spaceTokens.size8, spaceTokens.size6),
})

/** People who want to see less through things see nothing through this one. */
const CALM = '@media (prefers-reduced-transparency: reduce), (prefers-contrast: more)'
const CALM_BY_CHOICE = ':is([data-transparency="opaque"] *)'

export const materials = stylex.create({
  base: { backdropFilter: materialTokens.filterBase, backgroundColor: materialTokens.surfaceBase },
  content: { backgroundColor: materialTokens.surfaceContent },
  overlay: { backdropFilter: materialTokens.filterOverlay, backgroundColor: materialTokens.surfaceOverlay },
  liquid: {
    backdropFilter: {
      default: `var(--mw-liquid-filter, ${materialTokens.filterOverlay})`,
      [CALM]: 'none',
      [CALM_BY_CHOICE]: 'none',
    },
    backgroundColor: {
      default: `color-mix(in srgb, ${materialTokens.surfaceOverlay} 50%, transparent)`,
      [CALM]: materialTokens.surfaceOverlay,
      [CALM_BY_CHOICE]: materialTokens.surfaceOverlay,
    },
  },
})

export const covers = stylex.create({
  cover: { flexShrink: 0, position: 'relative' },
  /** Leaves room for what overlaps the lower edge of the picture. */
  withChildren: { paddingBlockEnd: spaceTokens.size8 },
  picture: {
    backgroundColor: colorTokens.backgroundMuted,
    borderStartEndRadius: cornerTokens.cornerLarge,
    borderStartStartRadius: cornerTokens.cornerLarge,
    height: dimensionTokens.heightCardCover,
    overflow: 'hidden',
    position: 'relative',
  },
  accent: { backgroundColor: colorTokens.backgroundAccentTint },
  image: { height: '100%', inset: 0, objectFit: 'cover', position: 'absolute', width: '100%' },
  children: {
    // The picture must not show through what overlaps it.
    backgroundColor: CARD_BACKGROUND,
    borderRadius: cornerTokens.cornerFull,
    bottom: 0,
    boxShadow: `0 0 0 ${spaceTokens.size1} ${CARD_BACKGROUND}`,
    display: 'flex',
    insetInlineStart: spaceTokens.size3,
    position: 'absolute',
  },
})

export const parts = stylex.create({
  header: {
    display: 'grid',
    gap: spaceTokens.size3,
    paddingBlockEnd: { default: spaceTokens.size2, ':last-child': 0 },
    paddingInline: spaceTokens.size3,
  },
  description: { color: colorTokens.textMuted },
  body: { paddingInline: spaceTokens.size3 },
  footer: {
    alignItems: 'center',
    display: 'flex',
    flexWrap: 'wrap',
    gap: spaceTokens.size2,
    paddingInline: spaceTokens.size3,
  },
  trigger: {
    '::after': {
      backgroundColor: {
        default: 'transparent',
        ':is(:hover, [data-preview~="hover"])': colorTokens.backgroundNeutralTintFaint,
      },
      borderRadius: cornerTokens.cornerLarge,
      transitionDuration: motionTokens.durationFast,
      transitionProperty: 'background-color',
      transitionTimingFunction: motionTokens.easingStandard,
    },
  },
})
