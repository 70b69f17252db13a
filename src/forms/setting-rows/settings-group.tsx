import * as stylex from '@stylexjs/stylex'
import { Children, Fragment, isValidElement, type ReactNode } from 'react'
import { MwFieldDescription, MwFieldset, MwFieldsetLegend } from '#design/fields/field.tsx'
import { hairlines } from '#design/styles/hairlines.ts'
import { colorTokens, cornerTokens, motionTokens, spaceTokens, strokeTokens } from '#design/tokens/tokens.stylex.ts'

type SettingsGroupProps = {
  /** Links and the settings' search land on it. */
  readonly id?: string
  readonly title?: ReactNode
  readonly description?: ReactNode
  /** One row each. */
  readonly children?: ReactNode
}

/** Settings that belong together, in one box with a line between them. */
export const SettingsGroup = ({ id, title, description, children }: SettingsGroupProps) => (
  <MwFieldset data-setting={id}>
    {title && <MwFieldsetLegend>{title}</MwFieldsetLegend>}
    {description && <MwFieldDescription>{description}</MwFieldDescription>}
    <div {...stylex.props(hairlines.around, styles.box)}>
      {rowsOf(children).map(({ key, row }) => (
        <div key={key} {...stylex.props(styles.row)}>
          {row}
        </div>
      ))}
    </div>
  </MwFieldset>
)

type Row = { readonly key: string; readonly row: ReactNode }

/** A fragment stands for several rows. */
const rowsOf = (children: ReactNode): readonly Row[] =>
  Children.toArray(children).flatMap((row, index): readonly Row[] => {
    if (!isValidElement<{ readonly children?: ReactNode }>(row)) return [{ key: String(index), row }]
    const key = row.key ?? String(index)
    if (row.type !== Fragment) return [{ key, row }]
    return rowsOf(row.props.children).map(inner => ({ ...inner, key: `${key}/${inner.key}` }))
  })

/** The dialog marks the setting that somebody was led to; its row may be a container around it. */
const LANDED = ':has(> [data-landed], > * > [data-landed])'
const flash = stylex.keyframes({ '0%, 40%': { backgroundColor: colorTokens.backgroundAccentTint } })

const styles = stylex.create({
  box: {
    borderRadius: cornerTokens.cornerLarge,
    minWidth: 0,
    overflow: 'clip',
  },
  row: {
    animationDuration: '1.2s',
    animationName: { default: 'none', [LANDED]: flash },
    animationTimingFunction: motionTokens.easingStandard,
    borderBlockStartColor: colorTokens.borderDefault,
    borderBlockStartStyle: 'solid',
    borderBlockStartWidth: { default: 0, ':is(:not(:empty) ~ *)': strokeTokens.widthHairline },
    display: { default: 'block', ':empty': 'none' },
    paddingBlock: spaceTokens.size3,
    paddingInline: spaceTokens.size4,
  },
})
