import { useState } from 'react'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwItemGroup } from '#design/items/item-list.tsx'
import { Item, MwItemContent, MwItemDescription, MwItemMedia, MwItemTitle } from '#design/items/item.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { EmptyState } from '#design/states/empty-state.tsx'
import type { Output } from '#modules/output/data.ts'
import { FailureCallout } from '../rows/failure-callout.tsx'
import { libraryItemLook } from './library-item-look.ts'
import { useOpenOutput } from './use-open-output.ts'
import { useProjectOutputs } from './use-project-outputs.ts'

type LibraryListProps = {
  readonly projectId: string
  /** Shows only what was made in this thread. */
  readonly threadId?: string
}

/** What people and sessions made in a project. */
export function LibraryList({ projectId, threadId }: LibraryListProps) {
  const outputs = useProjectOutputs(projectId, threadId)
  const { openingId, problem, open } = useOpenOutput()
  const [now] = useState(() => new Date())
  return (
    <MwStack gap={4}>
      {problem && <FailureCallout title={problem.title}>{problem.detail}</FailureCallout>}
      {outputs.length === 0 ? (
        <EmptyState
          icon="files"
          title="Nothing here yet"
          description="Live docs, interactive pages, files, and links show up here."
        />
      ) : (
        <MwItemGroup variant="bordered" aria-label="Library">
          {outputs.map(output => (
            <LibraryRow key={output.id} output={output} now={now} busy={openingId === output.id} onOpen={open} />
          ))}
        </MwItemGroup>
      )}
    </MwStack>
  )
}

type LibraryRowProps = {
  readonly output: Output
  readonly now: Date
  readonly busy: boolean
  readonly onOpen: (output: Output) => unknown
}

function LibraryRow({ output, now, busy, onOpen }: LibraryRowProps) {
  const { icon, title, detail } = libraryItemLook(output, now)
  return (
    <Item interactive aria-busy={busy} render={<button type="button" />} onClick={() => onOpen(output)}>
      <MwItemMedia variant="icon">
        <MwIcon name={icon} />
      </MwItemMedia>
      <MwItemContent>
        <MwItemTitle>{title}</MwItemTitle>
        <MwItemDescription>{detail}</MwItemDescription>
      </MwItemContent>
    </Item>
  )
}
