import * as stylex from '@stylexjs/stylex'
import { dotSizeTokens } from '../tokens/component-tokens.stylex.ts'
import {
  colorTokens,
  cornerTokens,
  dimensionTokens,
  iconSizeTokens,
  motionTokens,
  opacityTokens,
  spaceTokens,
  strokeTokens,
} from '../tokens/tokens.stylex.ts'

const DISABLED = ':is(:disabled, [data-disabled]:not([data-disabled="false"]), [aria-disabled="true"])'
const ENABLED = ':not(:disabled, [data-disabled]:not([data-disabled="false"]), [aria-disabled="true"])'
const PRESSED = `:is(:active, [data-preview~="active"])${ENABLED}`
const HOVERED = `:is(:hover, [data-preview~="hover"]):not(:active, [data-preview~="active"])${ENABLED}`

const pressable = {
  backgroundColor: {
    default: 'transparent',
    [HOVERED]: colorTokens.backgroundNeutralTint,
    [PRESSED]: colorTokens.backgroundNeutralTintHover,
  },
}

export const properties = stylex.create({
  property: {
    alignItems: 'center',
    backgroundColor: 'transparent',
    borderColor: 'transparent',
    borderStyle: 'solid',
    borderWidth: strokeTokens.widthHairline,
    boxSizing: 'border-box',
    color: colorTokens.textDefault,
    cursor: { default: null, [DISABLED]: 'not-allowed' },
    display: 'inline-flex',
    gap: spaceTokens.size2,
    margin: 0,
    minHeight: dimensionTokens.heightMedium,
    minWidth: 0,
    opacity: { default: null, [DISABLED]: opacityTokens.contentDisabled },
    paddingBlock: 0,
    paddingInline: spaceTokens.size2,
    textAlign: 'start',
    textDecoration: 'none',
    whiteSpace: 'nowrap',
  },
  interactive: {
    ...pressable,
    cursor: { default: 'pointer', [DISABLED]: 'not-allowed' },
    transitionDuration: motionTokens.durationFast,
    transitionProperty: 'background-color',
  },
  unset: { color: colorTokens.textMuted },
})

export const variants = stylex.create({
  pill: { borderColor: colorTokens.borderDefault, borderRadius: cornerTokens.cornerFull, flexShrink: 0 },
  row: { borderRadius: cornerTokens.cornerMedium, display: 'flex', width: '100%' },
})

export const sizes = stylex.create({
  medium: {},
  small: { color: colorTokens.textMuted, gap: spaceTokens.size1, minHeight: dimensionTokens.heightMark },
})

export const labels = stylex.create({
  dot: {
    borderRadius: cornerTokens.cornerFull,
    display: 'inline-block',
    flexShrink: 0,
    forcedColorAdjust: 'none',
    height: dotSizeTokens.diameterDefault,
    width: dotSizeTokens.diameterDefault,
  },
  text: { minWidth: 0, overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' },
  key: { color: colorTokens.textMuted, flexShrink: 0, whiteSpace: 'nowrap' },
})

export const dots = stylex.create({
  blue: { backgroundColor: colorTokens.dataSeries1 },
  pink: { backgroundColor: colorTokens.dataSeries2 },
  teal: { backgroundColor: colorTokens.dataSeries3 },
  amber: { backgroundColor: colorTokens.dataSeries4 },
  green: { backgroundColor: colorTokens.dataSeries5 },
  neutral: { backgroundColor: 'currentColor', color: colorTokens.textMuted },
})

export const lists = stylex.create({
  list: {
    columnGap: spaceTokens.size2,
    display: 'grid',
    gridTemplateColumns: `${iconSizeTokens.sizeWidthMedium} max-content minmax(0, 1fr) max-content`,
    listStyle: 'none',
    margin: 0,
    minWidth: 0,
    padding: 0,
  },
  /** Lays its children out on the columns of the list. */
  row: {
    alignItems: 'center',
    display: 'grid',
    gridColumn: '1 / -1',
    gridTemplateColumns: 'subgrid',
    minHeight: dimensionTokens.heightSmall,
    minWidth: 0,
  },
  item: { color: colorTokens.textDefault },
  pressable: {
    ...pressable,
    borderRadius: cornerTokens.cornerMedium,
    borderStyle: 'none',
    // What shows under the pointer reaches beyond the text.
    boxShadow: {
      default: 'none',
      [HOVERED]: `0 0 0 ${spaceTokens.size1} ${colorTokens.backgroundNeutralTint}`,
      [PRESSED]: `0 0 0 ${spaceTokens.size1} ${colorTokens.backgroundNeutralTintHover}`,
    },
    color: 'inherit',
    cursor: 'pointer',
    font: 'inherit',
    margin: 0,
    padding: 0,
    textAlign: 'start',
    textDecoration: 'none',
  },
  title: { gridColumn: 3 },
  detail: {
    alignItems: 'center',
    color: colorTokens.textMuted,
    display: 'inline-flex',
    gap: spaceTokens.size2,
    gridColumn: 4,
    justifySelf: 'end',
    paddingInlineStart: spaceTokens.size2,
    whiteSpace: 'nowrap',
  },
})
