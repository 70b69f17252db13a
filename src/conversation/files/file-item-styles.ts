import * as stylex from '@stylexjs/stylex'
import { colorTokens, cornerTokens, dimensionTokens, spaceTokens, strokeTokens } from '#design/tokens/tokens.stylex.ts'

/** What lies inside follows the corners of the item. */
const spaced = (space: string) => ({
  '--file-item-corner': `calc(${cornerTokens.cornerLarge} - ${space} - ${strokeTokens.widthHairline})`,
  gap: space,
  padding: space,
})

export const items = stylex.create({
  item: {
    alignItems: 'center',
    backgroundColor: colorTokens.backgroundContent,
    borderColor: colorTokens.borderDefault,
    borderRadius: cornerTokens.cornerLarge,
    borderStyle: 'solid',
    borderWidth: strokeTokens.widthHairline,
    color: colorTokens.textDefault,
    display: 'flex',
    maxWidth: '100%',
    minWidth: 0,
    position: 'relative',
  },
  vertical: { alignItems: 'stretch', flexDirection: 'column', flexShrink: 0, width: '6rem' },
  idle: { borderStyle: 'dashed' },
  error: { borderColor: colorTokens.borderDestructive },
})

export const sizes = stylex.create({
  medium: spaced(spaceTokens.size2),
  small: spaced(spaceTokens.size1_5),
  'extra-small': spaced(spaceTokens.size1),
})

export const medias = stylex.create({
  medium: { width: '2.25rem' },
  small: { width: '2rem' },
  'extra-small': { width: '1.75rem' },
})

const pulse = stylex.keyframes({ '50%': { opacity: 0.5 } })

export const texts = stylex.create({
  name: { overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' },
  working: {
    animationDuration: '2s',
    animationIterationCount: 'infinite',
    animationName: {
      default: pulse,
      '@media (prefers-reduced-motion: reduce)': 'none',
      ':is(.reduce-motion *)': 'none',
    },
  },
  description: {
    color: colorTokens.textMuted,
    overflow: 'hidden',
    textOverflow: 'ellipsis',
    whiteSpace: 'nowrap',
  },
  error: { color: colorTokens.textDestructive, whiteSpace: 'normal' },
})

export const parts = stylex.create({
  media: {
    alignItems: 'center',
    aspectRatio: 1,
    backgroundColor: colorTokens.backgroundNeutralTint,
    borderRadius: 'var(--file-item-corner)',
    color: colorTokens.textMuted,
    display: 'flex',
    flexShrink: 0,
    justifyContent: 'center',
    overflow: 'hidden',
  },
  mediaAbove: { width: '100%' },
  mediaError: { backgroundColor: colorTokens.backgroundDestructiveTint, color: colorTokens.textDestructive },
  body: { display: 'flex', flexDirection: 'column', flexGrow: 1, minWidth: 0 },
  // Above the button that covers the item.
  actions: { alignItems: 'center', display: 'flex', flexShrink: 0, position: 'relative', zIndex: 1 },
  actionsAbove: { insetBlockStart: spaceTokens.size1, insetInlineEnd: spaceTokens.size1, position: 'absolute' },
  disc: { height: dimensionTokens.heightExtraSmall, width: dimensionTokens.heightExtraSmall },
  cover: {
    '::after': { borderRadius: cornerTokens.cornerLarge },
    maxWidth: '100%',
    overflow: 'hidden',
    textOverflow: 'ellipsis',
    verticalAlign: 'bottom',
  },
  group: {
    alignItems: 'flex-end',
    display: 'flex',
    gap: spaceTokens.size2,
    overflowX: 'auto',
    overscrollBehaviorX: 'contain',
    scrollbarWidth: 'none',
  },
  picture: { borderRadius: cornerTokens.cornerLarge, overflow: 'hidden', position: 'relative' },
  pictureImage: { display: 'block', height: '100%', objectFit: 'cover', width: '100%' },
  pictureActions: {
    display: 'flex',
    gap: spaceTokens.size1,
    insetBlockStart: spaceTokens.size1,
    insetInlineEnd: spaceTokens.size1,
    position: 'absolute',
  },
})
