import { Badge } from '#design/indicators/badge.tsx'
import { Card } from '#design/card/card.tsx'
import { Separator } from '#design/layout/separator.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { EmptyState } from '#design/states/empty-state.tsx'
import { MwHeading } from '#design/type/heading.tsx'
import { MutedText, Note, Text } from '#design/type/text.tsx'
import * as stylex from '@stylexjs/stylex'
import type { ChangeCheck, LandedReview } from '../record/landed-record.ts'

type ChecksTabProps = {
  readonly validations: readonly ChangeCheck[]
  readonly reviews: readonly LandedReview[]
  readonly authorName: (id: string) => string
}

export const ChecksTab = ({ validations, reviews, authorName }: ChecksTabProps) => (
  <MwStack gap={4}>
    <MwStack gap={1}>
      <MwHeading>Checks & reviews</MwHeading>
      <MutedText>Recorded verification runs and review notes attached to this landed change.</MutedText>
    </MwStack>
    {validations.length + reviews.length === 0 && (
      <EmptyState
        icon="checkCircle"
        title="No recorded checks yet"
        description="Validation runs and post-merge review receipts appear here once recorded for this commit."
      />
    )}
    {validations.length > 0 && (
      <>
        <MwHeading level="h3">Recorded validations</MwHeading>
        {validations.map(({ id, title, detail, status }) => (
          <Receipt
            key={id}
            title={title}
            word={status === 'passed' ? 'Pass reported' : 'Failed'}
            tone={status === 'passed' ? 'success' : 'destructive'}
            text={detail}
          />
        ))}
      </>
    )}
    {reviews.length > 0 && (
      <>
        {validations.length > 0 && <Separator />}
        <MwHeading level="h3">Review receipts</MwHeading>
        {reviews.map(({ by, at, evidence, status }) => (
          <Receipt
            key={`${by} ${at}`}
            title={authorName(by)}
            word={status === 'passed' ? 'Passed' : 'Follow-up filed'}
            tone={status === 'passed' ? 'success' : 'warning'}
            text={evidence}
          />
        ))}
      </>
    )}
  </MwStack>
)

type ReceiptProps = {
  readonly title: string
  readonly word: string
  readonly tone: 'success' | 'warning' | 'destructive'
  readonly text: string
}

const Receipt = ({ title, word, tone, text }: ReceiptProps) => (
  <Card padding="small">
    <MwRow gap={2} justify="between">
      <Text variant="itemTitle">{title}</Text>
      <Badge variant={tone}>{word}</Badge>
    </MwRow>
    {text && <Note {...stylex.props(styles.lines)}>{text}</Note>}
  </Card>
)

const styles = stylex.create({ lines: { whiteSpace: 'pre-line' } })
