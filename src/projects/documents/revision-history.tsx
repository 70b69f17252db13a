import { useState } from 'react'
import { OutlineButton } from '#design/button/button.tsx'
import { IconButton } from '#design/button/icon-button.tsx'
import { MwSegmentedControlItem, SegmentedControl } from '#design/choices/segmented-control.tsx'
import { CodeBlock, MwCodeBlockPre } from '#design/code/code-block.tsx'
import {
  Diff,
  MwDiffFile,
  MwDiffFileHeader,
  MwDiffFilePath,
  MwDiffHunk,
  MwDiffLine,
  MwDiffStat,
} from '#design/code/diff.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { SmallBadge } from '#design/indicators/badge.tsx'
import { MwItemGroup } from '#design/items/item-list.tsx'
import { Item, MwItemContent, MwItemDescription, MwItemTitle } from '#design/items/item.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { FailureCallout } from '#design/notices/failure-callout.tsx'
import { MwHeading } from '#design/type/heading.tsx'
import { Caption } from '#design/type/text.tsx'
import { ButtonRoot } from '#kit/controls/button/button-root.tsx'
import type { Output, OutputContent, Revision } from '#modules/output/data.ts'
import { outputRecords } from '#modules/output/records.ts'
import { useBusy } from '#src/forms/use-busy.ts'
import { createLatest } from '#src/lib/latest.ts'
import { formatWhen } from '#src/lib/time/format-when.ts'
import { useRecords, useRecordsView } from '#src/records/records-binding.tsx'
import { librarySizeText } from '../library/library-item-look.ts'
import { lineDiff } from './line-diff.ts'

type WhoIs = (id: string) => string | undefined
type RevisionHistoryProps = {
  readonly record: Output
  /** What revisions are compared with. */
  readonly currentContent: string
  readonly canEdit: boolean
  readonly now: Date
  readonly whoIs: WhoIs
  /** Keeps what is being written as a revision, and answers whether it is kept. */
  readonly keepLive: () => Promise<boolean>
  readonly onClose: () => void
}

/** The earlier versions of a doc or page, each of which can be looked at and brought back. */
export function RevisionHistory(props: RevisionHistoryProps) {
  const { record, currentContent, canEdit, now, whoIs, keepLive, onClose } = props
  const on = { projectId: record.projectId, id: record.id }
  const { views, commands } = useRecords(outputRecords)
  const { data: revisions = [] } = useRecordsView(outputRecords, 'revisions', on)
  const [inspected, setInspected] = useState<OutputContent>()
  const [error, setError] = useState<string>()
  const [beginInspecting] = useState(createLatest)

  const inspect = async (version: number) => {
    const isLatest = beginInspecting()
    setError(undefined)
    const read = views.read({ ...on, version })
    await read.refresh()
    if (!isLatest()) return
    const { status, data } = read.getSnapshot()
    if (status === 'ready' && data) setInspected(data)
    else setError(`Couldn’t load v${version}.`)
  }
  const [isRestoring, restore] = useBusy(async (version: number) => {
    setError(undefined)
    const isRestored = (await keepLive()) && (await commands.restore({ ...on, version }, { direct: true }).result).ok
    if (!isRestored) return setError(`Couldn’t restore v${version}. Try again.`)
    setInspected(undefined)
  })
  return (
    <MwStack as="aside" gap={4} aria-label="Revision history">
      <MwRow justify="between" wrap={false}>
        <MwHeading level="h3">History</MwHeading>
        <IconButton icon="close" aria-label="Close history" title="Close history" onClick={onClose} />
      </MwRow>
      <FailureCallout title="History unavailable">{error}</FailureCallout>
      <MwItemGroup variant="bordered" aria-label="Revisions">
        {revisions.map(revision => (
          <RevisionRow
            key={revision.version}
            revision={revision}
            isCurrent={revision.version === record.version}
            isInspected={revision.version === inspected?.version}
            now={now}
            whoIs={whoIs}
            onInspect={() => void inspect(revision.version)}
          />
        ))}
      </MwItemGroup>
      {inspected && (
        <MwStack gap={3}>
          <InspectedRevision inspected={inspected} version={record.version} currentContent={currentContent} />
          {canEdit && inspected.version !== record.version && (
            <OutlineButton disabled={isRestoring} onClick={() => void restore(inspected.version)}>
              <MwIcon name="undo" size="small" />
              {isRestoring ? 'Restoring…' : `Restore v${inspected.version}`}
            </OutlineButton>
          )}
        </MwStack>
      )}
    </MwStack>
  )
}

type RevisionRowProps = {
  readonly revision: Revision
  readonly isCurrent: boolean
  readonly isInspected: boolean
  readonly now: Date
  readonly whoIs: WhoIs
  readonly onInspect: () => void
}

function RevisionRow({ revision, isCurrent, isInspected, now, whoIs, onInspect }: RevisionRowProps) {
  const { version, summary, size, createdAt } = revision
  const facts = [revisionAuthor(revision, whoIs), librarySizeText(size), formatWhen(createdAt, now).label]
  return (
    <Item interactive selected={isInspected} render={<ButtonRoot />} onClick={onInspect}>
      <MwItemContent>
        <MwItemTitle>
          <SmallBadge variant={isCurrent ? 'primary' : 'secondary'}>v{version}</SmallBadge>
          {summary ?? (version === 1 ? 'Created' : 'Saved changes')}
        </MwItemTitle>
        <MwItemDescription>{facts.join(' · ')}</MwItemDescription>
      </MwItemContent>
    </Item>
  )
}

const SESSIONS: Readonly<Record<string, string>> = { thread: 'Thread', coordinator: 'Coordinator' }

/** Such as "Mara · Thread". */
export function revisionAuthor({ editedBy, sessionId = '' }: Revision, whoIs: WhoIs): string {
  const name = whoIs(editedBy) ?? editedBy
  const [kind = '', id] = sessionId.split(':')
  const session = id === undefined ? undefined : SESSIONS[kind]
  return session ? `${name} · ${session}` : name
}

type InspectedRevisionProps = {
  readonly inspected: OutputContent
  /** The newest. */
  readonly version: number
  readonly currentContent: string
}

function InspectedRevision({ inspected, version, currentContent }: InspectedRevisionProps) {
  const [shown, setShown] = useState('diff')
  const { rows, additions, deletions } = lineDiff(inspected.content, currentContent)
  return (
    <>
      <MwRow justify="between" gap={2}>
        <Caption>Inspecting v{inspected.version}</Caption>
        <SegmentedControl
          size="small"
          aria-label="Show"
          value={shown}
          onValueChange={value => setShown(value ?? shown)}
        >
          <MwSegmentedControlItem value="diff">Diff</MwSegmentedControlItem>
          <MwSegmentedControlItem value="snapshot">Snapshot</MwSegmentedControlItem>
        </SegmentedControl>
      </MwRow>
      {shown === 'diff' ? (
        <Diff>
          <MwDiffFile>
            <MwDiffFileHeader>
              <MwDiffFilePath>{`v${inspected.version} → v${version}`}</MwDiffFilePath>
              <MwDiffStat additions={additions} deletions={deletions} />
            </MwDiffFileHeader>
            <MwDiffHunk>
              {rows.map(({ kind, number, text }) => (
                <MwDiffLine key={`${kind} ${number}`} kind={kind} number={number}>
                  {text}
                </MwDiffLine>
              ))}
            </MwDiffHunk>
          </MwDiffFile>
        </Diff>
      ) : (
        <CodeBlock>
          <MwCodeBlockPre>{inspected.content}</MwCodeBlockPre>
        </CodeBlock>
      )}
    </>
  )
}
