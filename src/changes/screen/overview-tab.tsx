import * as stylex from '@stylexjs/stylex'
import { MwDiffStat } from '#design/code/diff.tsx'
import { mwMarkdownClasses } from '#design/code/markdown-elements.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { SmallBadge } from '#design/indicators/badge.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { dimensionTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { MwHeading } from '#design/type/heading.tsx'
import { Meta, Note, PageTitle, Text } from '#design/type/text.tsx'
import { counted } from '#src/lib/counted.ts'
import { type commitLinks, shortSha } from '../record/commit-links.ts'
import type { ChangeCheck, IncidentNote, LandedRecord, TriageNote } from '../record/landed-record.ts'
import type { ReadingGuide } from '../record/reading-guide.ts'
import { Detail, Details } from '../trail/detail.tsx'
import { inlineCode } from './prose.tsx'

type OverviewTabProps = {
  readonly record: LandedRecord
  readonly guide: ReadingGuide
  readonly authorName: (id: string) => string
  readonly age: string
  readonly status: string
  readonly links: ReturnType<typeof commitLinks>
  readonly validations: readonly ChangeCheck[]
  readonly triageNote?: TriageNote | undefined
  readonly incident?: IncidentNote | undefined
  readonly worthKnowing?: readonly string[] | undefined
}

export function OverviewTab(props: OverviewTabProps) {
  const { record, guide, authorName, age, worthKnowing = [] } = props
  const { summaryParagraphs, summaryBullets } = guide
  const notes = [...worthKnowing, ...guide.worthKnowing]
  return (
    <div {...stylex.props(styles.columns)}>
      <MwStack gap={6} {...stylex.props(styles.story)}>
        <MwStack gap={2}>
          <PageTitle>{record.title}</PageTitle>
          <Meta>
            Landed by {authorName(record.by)} · {age} ago
            {record.revision && (
              <>
                {' · '}
                <Text variant="code">{shortSha(record.revision)}</Text>
              </>
            )}
          </Meta>
        </MwStack>
        <MwStack as="section" gap={3}>
          <MwHeading>What landed</MwHeading>
          {summaryParagraphs.map((paragraph, index) => (
            <Text key={index} as="p" variant="prose">
              {inlineCode(paragraph)}
            </Text>
          ))}
          {summaryBullets.length > 0 && <Points points={summaryBullets} />}
          {summaryParagraphs.length + summaryBullets.length === 0 && (
            <Note>Open the Guide tab to walk through each chapter of this landed change.</Note>
          )}
        </MwStack>
        {notes.length > 0 && (
          <MwStack as="section" gap={3}>
            <MwHeading>Things worth knowing</MwHeading>
            <Points points={notes} />
          </MwStack>
        )}
      </MwStack>
      <ChangeDetails {...props} />
    </div>
  )
}

const Points = ({ points }: { readonly points: readonly string[] }) => (
  <Text as="ul" variant="prose" className={mwMarkdownClasses.ul}>
    {points.map((point, index) => (
      <li key={index} className={mwMarkdownClasses.li}>
        {inlineCode(point)}
      </li>
    ))}
  </Text>
)

function ChangeDetails(props: OverviewTabProps) {
  const { record, guide, authorName, status, links, validations, triageNote, incident } = props
  const { pullRequest } = links
  const review = record.reviews.at(-1)
  const passed = validations.filter(check => check.status === 'passed').length
  return (
    <Details label="Change details">
      <Detail label="Main status">
        <MwRow gap={2} wrap={false}>
          <MwIcon name="commit" size="small" />
          <Text>{status}</Text>
        </MwRow>
      </Detail>
      {pullRequest && (
        <Detail label="Pull request">
          <a href={pullRequest.url} target="_blank" rel="noreferrer" className={mwMarkdownClasses.a}>
            {pullRequest.label} <MwIcon name="arrowUpRight" size="small" />
          </a>
        </Detail>
      )}
      {triageNote && (
        <Detail label={`Triage (${triageNote.label})`}>
          <Mark warns={triageNote.needsReview}>{triageNote.needsReview ? 'Review requested' : 'Low risk'}</Mark>
          <Text>{triageNote.summary}</Text>
        </Detail>
      )}
      {incident && (
        <Detail label="Coordination">
          <Mark warns={incident.status !== 'resolved'}>{incident.status}</Mark>
          <Text>
            {incident.holder}: {incident.summary}
          </Text>
        </Detail>
      )}
      {review && (
        <Detail label="Latest review">
          <MwRow gap={2}>
            <Text>{authorName(review.by)}</Text>
            <Mark warns={review.status !== 'passed'}>{review.status === 'passed' ? 'Passed' : 'Follow-up'}</Mark>
          </MwRow>
        </Detail>
      )}
      {validations.length > 0 && (
        <Detail label="Recorded checks">
          <Text>
            {passed} of {validations.length} passed
          </Text>
        </Detail>
      )}
      {guide.categories.length > 0 && (
        <Detail label={`${counted(guide.files.length, 'file')} changed`}>
          {guide.categories.map(({ category, count, additions, deletions }) => (
            <MwRow key={category} gap={2} wrap={false} justify="between">
              <Text>
                {category} <Meta>{count}</Meta>
              </Text>
              <MwDiffStat additions={additions} deletions={deletions} />
            </MwRow>
          ))}
        </Detail>
      )}
    </Details>
  )
}

type MarkProps = { readonly warns: boolean; readonly children: string }

const Mark = ({ warns, children }: MarkProps) => (
  <span>
    <SmallBadge variant={warns ? 'warning' : 'success'}>{children}</SmallBadge>
  </span>
)

const styles = stylex.create({
  columns: { alignItems: 'start', display: 'flex', flexWrap: 'wrap', gap: spaceTokens.size8 },
  story: { flexBasis: dimensionTokens.widthPopover, flexGrow: 3 },
})
