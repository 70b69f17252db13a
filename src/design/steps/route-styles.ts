import * as stylex from '@stylexjs/stylex'
import {
  avatarSizeTokens,
  colorTokens,
  cornerTokens,
  dimensionTokens,
  spaceTokens,
  strokeTokens,
} from '../tokens/tokens.stylex.ts'
import { routeMarker } from './steps.stylex.ts'

const NARROW = '@container message (max-width: 30rem)'
const AVATAR = avatarSizeTokens.sizeDiameterDefault

/** The marks lead to the pictures of the messages, so their column is as wide. */
export const routes = stylex.create({
  group: { display: 'flex', flexDirection: 'column', minWidth: 0 },
  frame: { containerName: 'message', containerType: 'inline-size', minWidth: 0, paddingInline: spaceTokens.size4 },
  route: {
    color: colorTokens.textMuted,
    columnGap: { default: spaceTokens.size4, [NARROW]: spaceTokens.size2 },
    display: 'grid',
    gridTemplateColumns: {
      default: `${AVATAR} minmax(0, 1fr)`,
      [NARROW]: `${avatarSizeTokens.sizeDiameterSmall} minmax(0, 1fr)`,
    },
    minWidth: 0,
  },
  inBody: { marginInlineStart: { default: `calc((${AVATAR} + ${spaceTokens.size4}) * -1)`, [NARROW]: 0 } },
  mark: {
    gridColumn: '1',
    gridRow: 1,
    justifySelf: 'end',
    pointerEvents: 'none',
    position: 'relative',
    width: '50%',
  },
  line: {
    alignItems: 'center',
    display: 'flex',
    gap: spaceTokens.size2,
    gridColumn: '2',
    gridRow: 1,
    margin: 0,
    minHeight: dimensionTokens.heightSmall,
    minWidth: 0,
  },
  title: { minWidth: 0, overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' },
  trigger: {
    backgroundColor: 'transparent',
    borderRadius: cornerTokens.cornerSmall,
    borderStyle: 'none',
    color: { default: colorTokens.textMuted, ':is(:hover, [data-preview~="hover"])': colorTokens.textDefault },
    cursor: 'pointer',
    justifySelf: 'start',
    maxWidth: '100%',
    padding: 0,
    textAlign: 'start',
  },
  rule: {
    borderInlineStartColor: colorTokens.textMuted,
    borderInlineStartWidth: strokeTokens.widthHairline,
    gridColumn: '1',
    gridRow: 2,
    justifySelf: 'end',
    width: '50%',
  },
  panel: { gridColumn: '2', gridRow: 2 },
  content: {
    color: colorTokens.textMuted,
    display: 'flex',
    flexDirection: 'column',
    gap: spaceTokens.size1,
    overflowWrap: 'anywhere',
    paddingBlockEnd: spaceTokens.size2,
  },
})

const HALF = `calc(50% + ${strokeTokens.widthHairline} / 2)`
const elbow = {
  borderColor: colorTokens.textMuted,
  borderStyle: 'solid',
  borderWidth: 0,
  content: '""',
  insetInline: 0,
  position: 'absolute',
} as const

export const elbows = stylex.create({
  /** Down from above, then to the title. */
  to: {
    '::before': {
      ...elbow,
      borderBlockEndWidth: strokeTokens.widthHairline,
      borderEndStartRadius: cornerTokens.cornerMedium,
      borderInlineStartWidth: strokeTokens.widthHairline,
      height: HALF,
      insetBlockStart: 0,
    },
  },
  /** From the title, then down. */
  from: {
    '::before': {
      ...elbow,
      borderBlockStartWidth: strokeTokens.widthHairline,
      borderInlineStartWidth: strokeTokens.widthHairline,
      borderStartStartRadius: cornerTokens.cornerMedium,
      height: HALF,
      insetBlockEnd: 0,
    },
  },
})

const straight = {
  borderInlineStartColor: colorTokens.textMuted,
  borderInlineStartWidth: strokeTokens.widthHairline,
  content: '""',
  insetBlock: 0,
  insetInlineStart: 0,
  position: 'absolute',
} as const

/** On to the neighbour in a group. */
export const straightLines = stylex.create({
  to: {
    '::after': {
      ...straight,
      borderInlineStartStyle: { default: 'none', [stylex.when.ancestor(':not(:last-child)', routeMarker)]: 'solid' },
    },
  },
  from: {
    '::after': {
      ...straight,
      borderInlineStartStyle: { default: 'none', [stylex.when.ancestor(':not(:first-child)', routeMarker)]: 'solid' },
    },
  },
})

/** Beside what a route has opened. */
export const rules = stylex.create({
  to: {
    borderInlineStartStyle: { default: 'none', [stylex.when.ancestor(':not(:last-child)', routeMarker)]: 'solid' },
  },
  from: { borderInlineStartStyle: 'solid' },
})
