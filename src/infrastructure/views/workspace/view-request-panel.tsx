import type { ReactNode } from 'react'
import { Button, OutlineButton } from '#design/button/button.tsx'
import { Spinner } from '#design/indicators/spinner.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { Callout, MwCalloutActions, MwCalloutDescription, MwCalloutTitle } from '#design/notices/callout.tsx'
import { FailureCallout } from '#design/notices/failure-callout.tsx'
import { MwHeading } from '#design/type/heading.tsx'
import { Note } from '#design/type/text.tsx'
import type { GeneratedView } from '../runtime/views-gateway.ts'
import { useViewRequest, type ViewRequestProps } from './use-view-request.ts'
import type { ViewRequestDraft } from './view-request-drafts.ts'
import { ViewRequestForm } from './view-request-form.tsx'
import { ViewSourceDialog } from './view-source-dialog.tsx'

type PanelProps = ViewRequestProps & {
  readonly resources: readonly { readonly id: string; readonly name: string }[]
  readonly resourceTitle?: string
  /** Draws a view that isn't saved. */
  readonly preview: (generated: GeneratedView) => ReactNode
  /** Other ways to go on after a failure. */
  readonly failureActions?: ReactNode
}

/** Asks for a view, and shows what came before it is saved. */
export function ViewRequestPanel(props: PanelProps) {
  const { selected, resources, resourceTitle, preview, failureActions, automatic } = props
  const { draft, change, generateView, saveView } = useViewRequest(props)
  const { generated, busy, error } = draft
  if (automatic) {
    const name = resources.find(({ id }) => id === selected)?.name
    return (
      <ResourceWorkspacePreparing
        title={resourceTitle ?? name ?? 'Resource workspace'}
        draft={draft}
        failureActions={failureActions}
        onRetry={() => void generateView()}
      />
    )
  }
  const reviewed = draft.editing ? undefined : generated
  return (
    <MwStack gap={4}>
      <MwHeading>{reviewed ? `Review ${reviewed.view.title}` : 'Create a view'}</MwHeading>
      {!reviewed && (
        <ViewRequestForm draft={draft} resources={resources} onChange={change} onGenerate={() => generateView()} />
      )}
      <FailureCallout title={reviewed ? 'View not saved' : 'Couldn’t generate the view'}>{error}</FailureCallout>
      {reviewed && (
        <>
          <Note>
            This is an unsaved layout. Save it to load fresh readings and use its controls. Generating a view doesn’t
            change your resources.
          </Note>
          <MwRow gap={2}>
            <Button disabled={busy} onClick={(_, { source }) => saveView(source === 'agent')}>
              {busy ? 'Saving view…' : 'Save view'}
            </Button>
            <ViewSourceDialog
              {...reviewed}
              readOnly={busy}
              onPreview={(view, revision) => change({ generated: { view, revision }, error: undefined })}
            />
            <Button variant="ghost" disabled={busy} onClick={() => change({ editing: true, error: undefined })}>
              Change request
            </Button>
          </MwRow>
          {preview(reviewed)}
        </>
      )}
    </MwStack>
  )
}

type PreparingProps = {
  readonly title: string
  readonly draft: ViewRequestDraft
  readonly failureActions: ReactNode
  readonly onRetry: () => void
}

const ResourceWorkspacePreparing = ({ title, draft, failureActions, onRetry }: PreparingProps) => (
  <MwStack gap={4} align="start">
    <MwHeading>{title}</MwHeading>
    {draft.error && (
      <Callout variant="destructive" role="alert">
        <MwCalloutTitle>Couldn’t open this workspace</MwCalloutTitle>
        <MwCalloutDescription>{draft.error}</MwCalloutDescription>
        {!draft.busy && failureActions && <MwCalloutActions>{failureActions}</MwCalloutActions>}
      </Callout>
    )}
    {draft.busy ? (
      <Note role="status">
        <Spinner size="small" /> Preparing your workspace from this resource’s available data and commands…
      </Note>
    ) : (
      <OutlineButton onClick={onRetry}>Retry workspace</OutlineButton>
    )}
  </MwStack>
)
