import * as stylex from '@stylexjs/stylex'
import { colorTokens, cornerTokens, dimensionTokens, spaceTokens, strokeTokens } from '../tokens/tokens.stylex.ts'
import { typography } from '../type/typography.ts'

/** The system's few colours leave no background. */
const FORCED = '@media (forced-colors: active)'

const styles = stylex.create({
  root: {
    alignItems: 'baseline',
    columnGap: spaceTokens.size3,
    display: 'grid',
    gridTemplateColumns: '1fr auto',
    minWidth: 0,
    rowGap: spaceTokens.size1_5,
  },
  label: { minWidth: 0 },
  value: { color: colorTokens.textMuted, fontVariantNumeric: 'tabular-nums' },
  track: {
    backgroundColor: colorTokens.backgroundTrack,
    borderRadius: cornerTokens.cornerFull,
    gridColumn: '1 / -1',
    height: dimensionTokens.heightTrack,
    outlineColor: 'CanvasText',
    outlineOffset: `calc(${strokeTokens.widthHairline} * -1)`,
    outlineStyle: { default: 'none', [FORCED]: 'solid' },
    outlineWidth: strokeTokens.widthHairline,
    overflow: 'hidden',
    position: 'relative',
  },
  indicator: { backgroundColor: colorTokens.backgroundStrong, borderRadius: cornerTokens.cornerFull, height: '100%' },
})

/** The looks that progress bars and meters share. */
export const barStyles = {
  root: styles.root,
  label: [typography.label, styles.label],
  value: [typography.metadata, styles.value],
  track: styles.track,
  indicator: styles.indicator,
}
