import * as stylex from '@stylexjs/stylex'
import type { ComponentProps } from 'react'
import { MwIcon } from '../icons/icon.tsx'
import { joinClassNames } from '../styles/class-names.ts'
import { spaceTokens } from '../tokens/tokens.stylex.ts'
import { Meta } from '../type/text.tsx'

/** Stands above content that may have changed since. */
export const StaleNotice = ({ className, style }: Pick<ComponentProps<'p'>, 'className' | 'style'>) => (
  <Meta as="p" role="status" className={joinClassNames(notice, className)} style={style}>
    <MwIcon name="cloudOff" size="small" />
    Reconnecting. This is what loaded before.
  </Meta>
)

const styles = stylex.create({
  notice: { alignItems: 'center', display: 'flex', gap: spaceTokens.size1_5 },
})

const { className: notice } = stylex.props(styles.notice)
