import * as stylex from '@stylexjs/stylex'
import type { ReactNode } from 'react'
import { MwStack } from '#design/layout/stacks.tsx'
import { dimensionTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { Caption } from '#design/type/text.tsx'

type DetailProps = { readonly label: string; readonly children: ReactNode }

/** The facts beside a trail's story, or below it where there is no room. */
export const Details = ({ label, children }: DetailProps) => (
  <aside aria-label={label} {...stylex.props(styles.details)}>
    {children}
  </aside>
)

export const Detail = ({ label, children }: DetailProps) => (
  <MwStack gap={1}>
    <Caption>{label}</Caption>
    {children}
  </MwStack>
)

const styles = stylex.create({
  details: {
    display: 'flex',
    flexBasis: dimensionTokens.widthSidebarMinimum,
    flexDirection: 'column',
    flexGrow: 1,
    gap: spaceTokens.size4,
    minWidth: 0,
  },
})
