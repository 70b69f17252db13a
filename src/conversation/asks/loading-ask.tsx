import * as stylex from '@stylexjs/stylex'
import { Skeleton } from '#design/indicators/skeleton.tsx'
import { MwRow } from '#design/layout/stacks.tsx'
import { MwMessageApproval } from '#design/steps/approval.tsx'
import { cornerTokens, dimensionTokens } from '#design/tokens/tokens.stylex.ts'
import { visuallyHidden } from '#design/type/text-styles.ts'

export const LoadingAsk = ({ label }: { readonly label: string }) => (
  <MwMessageApproval aria-busy="true" aria-label={label}>
    <span role="status" {...stylex.props(visuallyHidden)}>
      {label}
    </span>
    <Skeleton style={{ width: '40%' }} />
    <Skeleton style={{ width: '80%' }} />
    <MwRow gap={2}>
      <Skeleton variant="block" className={pill} />
      <Skeleton variant="block" className={pill} />
    </MwRow>
  </MwMessageApproval>
)

const styles = stylex.create({
  pill: {
    borderRadius: cornerTokens.cornerFull,
    height: dimensionTokens.heightSmall,
    width: `calc(${dimensionTokens.heightSmall} * 3)`,
  },
})

const { className: pill } = stylex.props(styles.pill)
