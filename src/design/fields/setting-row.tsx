import * as stylex from '@stylexjs/stylex'
import type { ComponentProps } from 'react'
import { MwItemMedia } from '../items/item.tsx'
import { joinClassNames, mergeClassName } from '../styles/class-names.ts'
import { styled } from '../styles/styled.tsx'
import { colorTokens, dimensionTokens, spaceTokens } from '../tokens/tokens.stylex.ts'
import { leaderStyle } from '../type/text-styles.ts'
import { typography } from '../type/typography.ts'
import { Field, MwFieldDescription, MwFieldLabel } from './field.tsx'
import { settingRowMarker } from './setting-row.stylex.ts'

/** One setting: its label, what it means, and the control at the end of the line. In a narrow pane that comes below. */
export const SettingRow = ({ className, ...rest }: ComponentProps<typeof Field>) => (
  <div {...stylex.props(styles.container)}>
    <Field {...rest} className={mergeClassName(row, className)} />
  </div>
)

export const MwSettingRowMedia = ({ className, ...rest }: ComponentProps<typeof MwItemMedia>) => (
  <MwItemMedia {...rest} variant="icon" data-slot="setting-row-media" className={joinClassNames(media, className)} />
)

/** The properties are the label's. Dots lead from it to the control. */
export const MwSettingRowLabel = (props: ComponentProps<typeof MwFieldLabel>) => (
  <div className={label}>
    <MwFieldLabel {...props} />
    <span aria-hidden="true" className={leader} />
  </div>
)

export const MwSettingRowDescription = styled(MwFieldDescription, () => stylex.props(styles.description))

type ControlProps = ComponentProps<'div'> & {
  /** Text that can't be changed. */
  readonly plain?: boolean
  /** So short that it stays on the line in narrow panes too. */
  readonly short?: boolean
  /** Dots lead to a `value`, and not to an `action`. */
  readonly kind?: string
}

export function MwSettingRowControl({ plain = false, short = false, kind, className, ...rest }: ControlProps) {
  const { className: own } = stylex.props(typography.body, styles.control, plain && styles.plain)
  return (
    <div
      {...rest}
      data-slot="setting-row-control"
      data-short={short ? '' : undefined}
      data-kind={kind}
      className={joinClassNames(own, className)}
    />
  )
}

const NARROW = '@container (max-width: 40rem)'
/** Rows that keep their control on the line. */
const COMPACT =
  ':has(> [data-slot="setting-row-control"][data-short], > [data-slot="setting-row-control"] > [role="switch"])'
/** Nothing stands at the end of the line that dots could lead to: buttons speak for themselves. */
const NO_VALUE =
  ':is(:not(:has(> [data-slot="setting-row-control"])), :has(> [data-slot="setting-row-control"][data-kind="action"]), :has(> [data-slot="setting-row-control"]:not([data-kind="value"]) > :is(button, a):not([role="combobox"], [role="switch"], [role="radio"], [aria-haspopup])))'

const WIDE_AREAS = '"media label control" "media description control"'
const TOP = `calc((${dimensionTokens.heightMedium} - 1lh) / 2)`
const OUTWARDS = `calc(${spaceTokens.size3} * -1)`

const styles = stylex.create({
  container: { containerType: 'inline-size', minWidth: 0 },
  row: {
    alignItems: 'start',
    columnGap: 0,
    gridTemplateAreas: {
      default: WIDE_AREAS,
      [NARROW]: { default: '"media label" "media description" "media control"', [COMPACT]: WIDE_AREAS },
    },
    gridTemplateColumns: {
      default: 'auto minmax(0, 1fr) auto',
      [NARROW]: { default: 'auto minmax(0, 1fr)', [COMPACT]: 'auto minmax(0, 1fr) fit-content(55%)' },
    },
    minWidth: 0,
    rowGap: spaceTokens.size1,
  },
  media: { alignSelf: 'start', gridArea: 'media', marginInlineEnd: spaceTokens.size2 },
  label: {
    alignItems: 'baseline',
    display: 'flex',
    gap: spaceTokens.size2,
    gridArea: 'label',
    // That of the label, so that it stands in the middle beside the control.
    lineHeight: 'var(--mw-semantic-font-line-height-compact)',
    minWidth: 0,
    paddingBlockStart: {
      default: TOP,
      [NARROW]: { default: 0, [stylex.when.ancestor(COMPACT, settingRowMarker)]: TOP },
    },
  },
  leader: {
    display: {
      default: 'block',
      [stylex.when.ancestor(NO_VALUE, settingRowMarker)]: 'none',
      [NARROW]: { default: 'none', [stylex.when.ancestor(COMPACT, settingRowMarker)]: 'block' },
    },
  },
  description: { gridArea: 'description' },
  control: {
    '--mw-quiet-end': {
      default: OUTWARDS,
      [NARROW]: { default: '0px', [stylex.when.ancestor(COMPACT, settingRowMarker)]: OUTWARDS },
    },
    '--mw-quiet-start': {
      default: '0px',
      [NARROW]: { default: OUTWARDS, [stylex.when.ancestor(COMPACT, settingRowMarker)]: '0px' },
    },
    alignItems: 'center',
    alignSelf: 'start',
    display: 'flex',
    flexWrap: 'wrap',
    gap: spaceTokens.size2,
    gridArea: 'control',
    justifyContent: {
      default: 'end',
      [NARROW]: { default: 'start', [stylex.when.ancestor(COMPACT, settingRowMarker)]: 'end' },
    },
    justifySelf: {
      default: 'end',
      [NARROW]: { default: 'stretch', [stylex.when.ancestor(COMPACT, settingRowMarker)]: 'end' },
    },
    marginInlineStart: {
      default: spaceTokens.size2,
      [NARROW]: { default: 0, [stylex.when.ancestor(COMPACT, settingRowMarker)]: spaceTokens.size2 },
    },
    maxWidth: '100%',
    minHeight: {
      default: dimensionTokens.heightMedium,
      [NARROW]: { default: 0, [stylex.when.ancestor(COMPACT, settingRowMarker)]: dimensionTokens.heightMedium },
    },
  },
  plain: { color: colorTokens.textMuted },
})

const { className: row } = stylex.props(styles.row, settingRowMarker)
const { className: media } = stylex.props(styles.media)
const { className: label } = stylex.props(typography.body, styles.label)
const { className: leader } = stylex.props(leaderStyle, styles.leader)
