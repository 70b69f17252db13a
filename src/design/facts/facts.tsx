import * as stylex from '@stylexjs/stylex'
import { type ComponentProps, createContext, useContext } from 'react'
import { joinClassNames } from '../styles/class-names.ts'
import { colorTokens, cornerTokens, dimensionTokens, spaceTokens } from '../tokens/tokens.stylex.ts'
import { leaderStyle } from '../type/text-styles.ts'
import { typography } from '../type/typography.ts'

/** "leaders": dots run from each label to its value. */
type Variant = 'plain' | 'striped' | 'leaders'
const VariantContext = createContext<Variant>('plain')

type FactsProps = ComponentProps<'dl'> & { readonly variant?: Variant; readonly labelWidth?: 'fit' | 'fixed' }

/** Labels with their values. */
export function Facts({ variant = 'plain', labelWidth = 'fit', className, ...rest }: FactsProps) {
  const { className: own } = stylex.props(styles.facts, lists[variant], labelWidth === 'fixed' && styles.fixedLabels)
  return (
    <VariantContext value={variant}>
      <dl {...rest} className={joinClassNames(own, className)} />
    </VariantContext>
  )
}

export function MwFactsRow({ className, ...rest }: ComponentProps<'div'>) {
  const { className: own } = stylex.props(rows[useContext(VariantContext)])
  return <div {...rest} className={joinClassNames(own, className)} />
}

export function MwFactsLabel({ className, children, ...rest }: ComponentProps<'dt'>) {
  const isLeading = useContext(VariantContext) === 'leaders'
  const { className: own } = stylex.props(typography.metadata, styles.label, isLeading && styles.leadingLabel)
  return (
    <dt {...rest} className={joinClassNames(own, className)}>
      {children}
      {isLeading && <span aria-hidden="true" {...stylex.props(leaderStyle)} />}
    </dt>
  )
}

type ValueProps = ComponentProps<'dd'> & { readonly code?: boolean }

export function MwFactsValue({ code = false, className, ...rest }: ValueProps) {
  const isLed = useContext(VariantContext) === 'leaders'
  const { className: own } = stylex.props(typography[code ? 'code' : 'body'], styles.value, isLed && styles.ledValue)
  return <dd {...rest} className={joinClassNames(own, className)} />
}

const COLUMNS = 'var(--mw-facts-label-width, max-content) minmax(0, 1fr)'

const styles = stylex.create({
  facts: { alignItems: 'baseline', columnGap: spaceTokens.size4, display: 'grid', margin: 0, minWidth: 0 },
  fixedLabels: { '--mw-facts-label-width': dimensionTokens.widthLabel },
  label: { color: colorTokens.textMuted, margin: 0, overflowWrap: 'anywhere' },
  leadingLabel: { alignItems: 'baseline', display: 'flex', flexGrow: 1, flexShrink: 0, gap: spaceTokens.size2 },
  value: {
    alignItems: 'center',
    color: colorTokens.textDefault,
    display: 'flex',
    flexWrap: 'wrap',
    gap: spaceTokens.size2,
    margin: 0,
    minWidth: 0,
    overflowWrap: 'anywhere',
  },
  ledValue: { justifyContent: 'end', textAlign: 'end' },
})

const lists = stylex.create({
  plain: { gridTemplateColumns: COLUMNS, rowGap: spaceTokens.size1_5 },
  striped: { gridTemplateColumns: COLUMNS, rowGap: 0 },
  leaders: { gridTemplateColumns: 'minmax(0, 1fr)', rowGap: spaceTokens.size1_5 },
})

const rows = stylex.create({
  /** Its label and value stand in the columns of the list. */
  plain: { display: 'contents' },
  striped: {
    alignItems: 'baseline',
    backgroundColor: { default: 'transparent', ':nth-child(odd)': colorTokens.backgroundNeutralTint },
    borderRadius: cornerTokens.cornerSmall,
    display: 'grid',
    gridColumn: '1 / -1',
    gridTemplateColumns: 'subgrid',
    marginInline: `calc(${spaceTokens.size2} * -1)`,
    paddingBlock: spaceTokens.size1_5,
    paddingInline: spaceTokens.size2,
  },
  leaders: { alignItems: 'baseline', display: 'flex', gap: spaceTokens.size2, minWidth: 0 },
})
