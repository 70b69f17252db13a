import { type ReactNode, useState } from 'react'
import { OutlineButton } from '#design/button/button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwItemGroup } from '#design/items/item-list.tsx'
import { Item, ItemText, MwItemMedia } from '#design/items/item.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { FailureCallout } from '#design/notices/failure-callout.tsx'
import { EmptyState } from '#design/states/empty-state.tsx'
import { LoadingLine } from '#design/states/loading-line.tsx'
import { MwHeading } from '#design/type/heading.tsx'
import type { Output } from '#modules/output/data.ts'
import { outputRecords } from '#modules/output/records.ts'
import { useOpenedItem } from '#src/agent/following/opened-items.ts'
import { useToday } from '#src/lib/time/clock.ts'
import { ButtonRoot } from '#kit/controls/button/button-root.tsx'
import { useRecords } from '#src/records/records-binding.tsx'
import { useRows } from '#src/records/use-rows.ts'
import { LibraryDocScreen } from '../documents/library-doc-screen.tsx'
import { NewDocumentDialog } from '../documents/new-document-dialog.tsx'
import { isLiveEditable, libraryItemLook } from './library-item-look.ts'
import { useOpenOutput } from './use-open-output.ts'
import { useProjectOutputs } from './use-project-outputs.ts'

type LibraryListProps = {
  readonly projectId: string
  /** Shows only what was made in this thread. */
  readonly threadId?: string
  readonly canEdit?: boolean
  readonly viewer?: Viewer
  readonly whoIs: (id: string) => string | undefined
  /** Stands below the list. An opened doc has the place for itself. */
  readonly children?: ReactNode
}
/** Open in place of an output while one is made. */
const NEW_DOC = 'new'

type Viewer = { readonly id: string; readonly name: string }
const somebody: Viewer = { id: 'viewer', name: 'Collaborator' }

/** What people and sessions made in a project. */
export function LibraryList(props: LibraryListProps) {
  const { projectId, threadId, canEdit = false, viewer = somebody, whoIs, children } = props
  const outputs = useProjectOutputs(projectId, threadId)
  const { status } = useRows(useRecords(outputRecords).collections.Output, { projectId })
  const { openingId, problem, open } = useOpenOutput()
  const now = useToday()
  const [openedId, setOpenedId] = useOpenedItem(`outputs:${threadId ?? projectId}`)
  const [chosen, setChosen] = useState<Output>()
  const [leftId, setLeftId] = useState<string>()
  // One that was just made may not be among the rows yet.
  const shown = [...outputs, ...(chosen ? [chosen] : [])].find(({ id }) => id === openedId)
  if (shown) {
    return (
      <LibraryDocScreen
        key={`${shown.projectId}:${shown.id}`}
        record={shown}
        canEdit={canEdit}
        viewer={viewer}
        now={now}
        whoIs={whoIs}
        onBack={() => {
          setLeftId(shown.id)
          setOpenedId(undefined)
        }}
        onOpenExternal={output => void open(output)}
      />
    )
  }
  const show = (output: Output) => {
    setChosen(output)
    setOpenedId(output.id)
  }
  const choose = (output: Output) => (isLiveEditable(output) ? show(output) : void open(output))
  return (
    <MwStack gap="section">
      <MwStack gap={4}>
        <MwRow justify="between" gap={3}>
          <MwHeading level="h3">Outputs</MwHeading>
          {canEdit && threadId === undefined && (
            <>
              <OutlineButton onClick={() => setOpenedId(NEW_DOC)}>
                <MwIcon name="plus" size="small" />
                New doc
              </OutlineButton>
              <NewDocumentDialog
                projectId={projectId}
                open={openedId === NEW_DOC}
                onOpenChange={isOpen => setOpenedId(isOpen ? NEW_DOC : undefined)}
                onCreated={show}
              />
            </>
          )}
        </MwRow>
        {problem && <FailureCallout title={problem.title}>{problem.detail}</FailureCallout>}
        {outputs.length === 0 && status === 'loading' ? (
          <LoadingLine>Loading outputs…</LoadingLine>
        ) : outputs.length === 0 ? (
          <EmptyState
            role="status"
            icon="files"
            title="Nothing here yet"
            description="Live docs, interactive pages, files, and links show up here."
          />
        ) : (
          <MwItemGroup variant="bordered" aria-label="Library">
            {outputs.map(output => (
              <LibraryRow
                key={output.id}
                output={output}
                now={now}
                busy={openingId === output.id}
                wasLeft={output.id === leftId}
                onOpen={choose}
              />
            ))}
          </MwItemGroup>
        )}
      </MwStack>
      {children}
    </MwStack>
  )
}

type LibraryRowProps = {
  readonly output: Output
  readonly now: Date
  readonly busy: boolean
  /** The person comes back from it. */
  readonly wasLeft: boolean
  readonly onOpen: (output: Output) => unknown
}

function LibraryRow({ output, now, busy, wasLeft, onOpen }: LibraryRowProps) {
  const { icon, title, detail } = libraryItemLook(output, now)
  return (
    <Item
      interactive
      aria-busy={busy}
      // oxlint-disable-next-line jsx-a11y/no-autofocus -- the focus goes back to where it came from
      render={<ButtonRoot autoFocus={wasLeft} />}
      onClick={() => onOpen(output)}
    >
      <MwItemMedia variant="icon">
        <MwIcon name={icon} />
      </MwItemMedia>
      <ItemText title={title}>{detail}</ItemText>
    </Item>
  )
}
