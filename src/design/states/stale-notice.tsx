import * as stylex from '@stylexjs/stylex'
import type { ComponentProps } from 'react'
import { MwIcon } from '../icons/icon.tsx'
import { joinClassNames } from '../styles/class-names.ts'
import { spaceTokens } from '../tokens/tokens.stylex.ts'
import { Text } from '../type/text.tsx'

/** Stands above content that may have changed since. */
export const StaleNotice = ({ className, style }: Pick<ComponentProps<'p'>, 'className' | 'style'>) => (
  <Text as="p" role="status" variant="metadata" muted className={joinClassNames(notice, className)} style={style}>
    <MwIcon name="cloudOff" size="small" />
    Reconnecting. This is what loaded before.
  </Text>
)

const styles = stylex.create({
  notice: { alignItems: 'center', display: 'flex', gap: spaceTokens.size1_5 },
})

const { className: notice } = stylex.props(styles.notice)
