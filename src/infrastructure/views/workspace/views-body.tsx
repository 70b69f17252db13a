import type { ReactNode } from 'react'
import { SmallButton } from '#design/button/button.tsx'
import { Note } from '#design/type/text.tsx'
import type { ViewDefinition } from '../format/view-definition.ts'
import { InfrastructureViewScreen } from '../runtime/screen/infrastructure-view-screen.tsx'
import { DRAFT, NODE } from './current-view.ts'
import { KeepMountedPanel } from './keep-mounted-panel.tsx'
import { ResourceWorkspaceRequest } from './resource-workspace-request.tsx'
import { SavedViewHost } from './saved-view-host.tsx'
import type { ViewsWorkspaceState } from './use-views-workspace.ts'
import { ViewRequestPanel } from './view-request-panel.tsx'
import type { ViewsWorkspaceProps } from './views-workspace-props.ts'

type BodyProps = ViewsWorkspaceProps & { readonly workspace: ViewsWorkspaceState }

const hasGraph = ({ components }: ViewDefinition) => components.some(({ component }) => component === 'Graph')

/** What is open. Views with a graph stay behind it once they were shown: to lay one out takes a while. */
export function ViewsBody(props: BodyProps) {
  const { gateway, selected, activeId, workspace } = props
  const { current, generating, value, commandsTarget } = workspace
  const hasCommands = activeId !== undefined && selected !== undefined && commandsTarget === selected
  const commands = hasCommands ? commandsOf(props, selected) : null
  const isViewShown = activeId !== undefined && activeId !== DRAFT && !generating && !commands
  return (
    <>
      {value.views.filter(hasGraph).map(view => (
        <KeepMountedPanel key={view.id} active={isViewShown && current?.id === view.id}>
          <OpenView {...props} view={view} isDraft={false} />
        </KeepMountedPanel>
      ))}
      {commands ?? (generating && gateway.onGenerate ? <Request {...props} generate={gateway.onGenerate} /> : null) ?? (
        <ViewsContent {...props} />
      )}
    </>
  )
}

const resourceOf = ({ dataView }: BodyProps, nodeId: string) => dataView?.choices.find(({ id }) => id === nodeId)

function commandsOf(props: BodyProps, nodeId: string): ReactNode {
  const { gateway, commandsPanel, connectionAction, workspace } = props
  if (!gateway.commands || !commandsPanel) return null
  const resource = resourceOf(props, nodeId)
  return commandsPanel({
    nodeId,
    name: resource?.title ?? resource?.name ?? 'Resource',
    gateway: gateway.commands,
    connectionAction,
    onClose: () => workspace.change({ commandsTarget: undefined }),
  })
}

type ShownProps = BodyProps & { readonly view: ViewDefinition; readonly isDraft: boolean }

const OpenView = ({ gateway, readOnly, workspace, view, isDraft }: ShownProps) => (
  <SavedViewHost
    {...{ view, isDraft, gateway, readOnly }}
    revision={workspace.value.revision}
    onOpenSource={() => workspace.change({ isSourceOpen: true })}
  />
)

type RequestProps = BodyProps & { readonly generate: NonNullable<ViewsWorkspaceProps['gateway']['onGenerate']> }

function Request(props: RequestProps) {
  const { gateway, selected, activeId, dataView, readOnly, generate, workspace } = props
  const { value, drafts, draftKey, isRebuilding, current } = workspace
  return (
    <ViewRequestPanel
      key={draftKey}
      {...{ selected, generate, drafts, draftKey }}
      resources={(dataView?.choices ?? []).map(({ id, name, group }) => ({ id, name: name || group }))}
      resourceTitle={selected === undefined ? undefined : resourceOf(props, selected)?.title}
      revision={value.revision}
      save={gateway.onSave}
      automatic={activeId === NODE || isRebuilding}
      preview={({ view, revision }) => (
        <InfrastructureViewScreen definition={JSON.stringify(view)} {...{ revision, gateway, readOnly }} draft />
      )}
      onSaved={(viewId, saved) => {
        workspace.change({ saved })
        workspace.open(viewId)
      }}
      failureActions={
        <>
          {isRebuilding && current && (
            <SmallButton onClick={() => workspace.change({ rebuilding: undefined })}>Use saved workspace</SmallButton>
          )}
          {selected !== undefined && gateway.commands && props.commandsPanel && (
            <SmallButton onClick={() => workspace.change({ commandsTarget: selected })}>
              Open resource commands
            </SmallButton>
          )}
        </>
      }
    />
  )
}

function ViewsContent(props: BodyProps) {
  const { gateway, activeId, generation, workspace, children } = props
  const { current } = workspace
  if (activeId === undefined) return children
  if (current) {
    const isDraft = activeId === DRAFT
    // A saved one with a graph is there already.
    return isDraft || !hasGraph(current) ? <OpenView {...props} view={current} isDraft={isDraft} /> : null
  }
  if (gateway.loading) return <Waiting>Loading saved views…</Waiting>
  if (gateway.error) return <Waiting>Waiting for saved views before preparing this workspace.</Waiting>
  if (activeId === NODE) return <ResourceWorkspaceRequest request={generation} />
  return <Waiting>This view is no longer available. Open Graph or another view.</Waiting>
}

const Waiting = ({ children }: { readonly children: string }) => <Note role="status">{children}</Note>
