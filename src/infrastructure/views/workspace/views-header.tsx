import * as stylex from '@stylexjs/stylex'
import { useState } from 'react'
import { Button, SmallButton } from '#design/button/button.tsx'
import { MwButtonSpinner } from '#design/button/button-spinner.tsx'
import { MwRow } from '#design/layout/stacks.tsx'
import { MwHeading } from '#design/type/heading.tsx'
import type { ViewDefinition } from '../format/view-definition.ts'
import { DRAFT, GENERATE, NODE } from './current-view.ts'
import { DeleteViewDialog } from './delete-view-dialog.tsx'
import { TrashIcon } from './trash-icon.tsx'
import type { ViewsWorkspaceState } from './use-views-workspace.ts'
import { ViewSourceDialog } from './view-source-dialog.tsx'
import type { ViewsWorkspaceProps } from './views-workspace-props.ts'

type HeaderProps = Pick<ViewsWorkspaceProps, 'gateway' | 'selected' | 'activeId' | 'readOnly' | 'commandsPanel'> & {
  readonly workspace: ViewsWorkspaceState
}

/** What can be done with what is open. */
export function ViewsHeader(props: HeaderProps) {
  const { gateway, selected, activeId, readOnly, commandsPanel, workspace } = props
  const { current, generating } = workspace
  const canGenerate = gateway.onGenerate !== undefined && !readOnly
  const hasCommands = activeId !== undefined && selected !== undefined && gateway.commands && commandsPanel && !readOnly
  const isNewOffered = canGenerate && !current?.workspace && activeId !== NODE
  if (activeId !== undefined && !current && !isNewOffered && !hasCommands) return null
  return (
    <MwRow as="header" justify="between" gap={2}>
      {activeId === undefined && <MwHeading>Infrastructure overview</MwHeading>}
      <MwRow gap={2} {...stylex.props(styles.actions)}>
        {isNewOffered && <SmallButton onClick={() => workspace.open(GENERATE)}>New view</SmallButton>}
        {canGenerate && current?.workspace && !generating && (
          <SmallButton onClick={workspace.rebuild}>Rebuild workspace</SmallButton>
        )}
        {current && <ViewToolbar key={activeId} view={current} {...{ activeId, readOnly, workspace }} />}
        {hasCommands && (
          <SmallButton
            disabled={workspace.isRequestBusy}
            onClick={() => workspace.change({ commandsTarget: selected })}
          >
            Resource commands
          </SmallButton>
        )}
      </MwRow>
    </MwRow>
  )
}

type ToolbarProps = Pick<HeaderProps, 'activeId' | 'readOnly' | 'workspace'> & { readonly view: ViewDefinition }

function ViewToolbar({ view, activeId, readOnly, workspace }: ToolbarProps) {
  const { busy, change } = workspace
  const isDraft = activeId === DRAFT
  const [isDeleting, setDeleting] = useState(false)
  /** The source of another saved view, pasted here, is meant for this one and doesn't replace that one. */
  const preview = (next: ViewDefinition, revision: number) => {
    const isSaved = workspace.value.views.some(({ id }) => id === next.id)
    workspace.preview(isSaved ? { ...next, id: view.id } : next, revision)
  }
  return (
    <>
      {isDraft && (
        <Button
          size="small"
          disabled={busy || readOnly}
          onClick={(_, { source }) => workspace.save(source === 'agent')}
        >
          <MwButtonSpinner />
          Save view
        </Button>
      )}
      <ViewSourceDialog
        view={view}
        revision={isDraft ? workspace.draftRevision : workspace.value.revision}
        readOnly={readOnly || busy}
        place={isDraft ? undefined : workspace.sourcePlace(view.id)}
        open={workspace.isSourceOpen}
        onOpenChange={isSourceOpen => change({ isSourceOpen })}
        onPreview={preview}
      />
      {!isDraft && !readOnly && (
        <>
          <Button
            variant="ghost"
            size="icon-small"
            aria-label="Delete view"
            disabled={busy}
            onClick={() => setDeleting(true)}
          >
            <TrashIcon />
          </Button>
          {isDeleting && (
            <DeleteViewDialog title={view.title} onDelete={workspace.remove} onClose={() => setDeleting(false)} />
          )}
        </>
      )}
    </>
  )
}

const styles = stylex.create({ actions: { marginInlineStart: 'auto' } })
