import * as stylex from '@stylexjs/stylex'
import type { CSSProperties } from 'react'
import { Badge } from '#design/indicators/badge.tsx'
import { joinClassNames } from '#design/styles/class-names.ts'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { typography } from '#design/type/typography.ts'
import { makerLabel, makerOf } from '../makers/model-makers.ts'
import { ProviderMark } from '../makers/provider-mark.tsx'
import type { RoutingChoice } from '../routing/routing-choice.ts'
import type { ShownModel } from '../shown-model.ts'

type ModelLabelProps = {
  /** Left out for one that is gone. */
  readonly model: ShownModel | undefined
  /** Stands in place of the maker. */
  readonly prefix?: string
  readonly className?: string
  readonly style?: CSSProperties
}

/** A model on one line, with the mark of its maker. */
export const ModelLabel = ({ model, prefix, className, style }: ModelLabelProps) => (
  <span className={joinClassNames(line, className)} style={style}>
    {model && <ProviderMark provider={makerOf(model)} />}
    <span {...stylex.props(styles.text)}>
      {[prefix ?? (model && makerLabel(makerOf(model))), model?.name ?? 'Unavailable model']
        .filter(Boolean)
        .join(' · ')}
    </span>
  </span>
)

export const fullModelName = (model: ShownModel): string => `${makerLabel(makerOf(model))} · ${model.name}`

type ModelPolicyLabelProps = { readonly model: ShownModel; readonly policy: RoutingChoice }

/** A model with what a routing uses it for. */
export const ModelPolicyLabel = ({ model, policy }: ModelPolicyLabelProps) => (
  <span title={fullModelName(model)} {...stylex.props(styles.line)}>
    <ModelLabel model={model} className={caption} />
    {policy.uses[model.id] && <Badge className={badge}>{policy.uses[model.id]}</Badge>}
    {policy.fallback === model.id && (
      <Badge variant="outline" className={badge}>
        Fallback
      </Badge>
    )}
  </span>
)

const styles = stylex.create({
  badge: { flexShrink: 0, whiteSpace: 'nowrap' },
  line: { alignItems: 'center', display: 'inline-flex', gap: spaceTokens.size2, maxWidth: '100%', minWidth: 0 },
  text: { minWidth: 0, overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' },
})
const { className: badge } = stylex.props(styles.badge)
const { className: line } = stylex.props(styles.line)
const { className: caption } = stylex.props(typography.caption)
