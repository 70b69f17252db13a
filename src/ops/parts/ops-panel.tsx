import * as stylex from '@stylexjs/stylex'
import { type ComponentProps, type ReactNode, useId } from 'react'
import { Card } from '#design/card/card.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { Empty, MwEmptyDescription, MwEmptyHeader, MwEmptyTitle } from '#design/notices/empty.tsx'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { MwHeading } from '#design/type/heading.tsx'
import { MutedText, Text } from '#design/type/text.tsx'

type OpsPanelProps = {
  readonly title: string
  readonly subtitle?: string
  /** Where the figures come from. */
  readonly tag?: string
  readonly action?: ReactNode
  readonly children: ReactNode
}

/** One subject of a section. */
export function OpsPanel({ title, subtitle, tag, action, children }: OpsPanelProps) {
  const titleId = useId()
  return (
    <OpsCard role="region" aria-labelledby={titleId}>
      <MwRow justify="between" gap={3} align="start">
        <MwStack gap={0}>
          <MwHeading id={titleId}>{title}</MwHeading>
          {subtitle && <MutedText>{subtitle}</MutedText>}
        </MwStack>
        {tag && <MutedText variant="code">{tag}</MutedText>}
        {action}
      </MwRow>
      {children}
    </OpsCard>
  )
}

export const OpsCard = (props: ComponentProps<typeof Card>) => (
  <Card {...props} className={stylex.props(styles.panel).className} />
)

type OpsFigureProps = {
  readonly caption: string
  readonly value: string
  readonly explanation: ReactNode
}

/** The number that a panel is about. */
export const OpsFigure = ({ caption, value, explanation }: OpsFigureProps) => (
  <MwStack gap={1}>
    <MutedText>{caption}</MutedText>
    <MwRow align="baseline" gap={3}>
      <Text variant="pageTitle" className={stylex.props(styles.figure).className}>
        {value}
      </Text>
      <MutedText>{explanation}</MutedText>
    </MwRow>
  </MwStack>
)

type OpsEmptyProps = { readonly title: string; readonly description: string }

export const OpsEmpty = ({ title, description }: OpsEmptyProps) => (
  <Empty>
    <MwEmptyHeader>
      <MwEmptyTitle>{title}</MwEmptyTitle>
      <MwEmptyDescription>{description}</MwEmptyDescription>
    </MwEmptyHeader>
  </Empty>
)

const styles = stylex.create({
  panel: { gap: spaceTokens.size4, padding: spaceTokens.size4 },
  figure: { fontVariantNumeric: 'tabular-nums' },
})
