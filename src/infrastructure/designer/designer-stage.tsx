import * as stylex from '@stylexjs/stylex'
import { SmallButton } from '#design/button/button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { EmptyState } from '#design/states/empty-state.tsx'
import { defaultProjectLocation } from '#src/navigation/project-location.ts'
import { ConnectionEditor } from '../canvas/connection-editor.tsx'
import { InfrastructureCanvas } from '../canvas/infrastructure-canvas.tsx'
import { Inspector } from '../canvas/inspector.tsx'
import { type ResourceNodeType, resourceTypeIcon } from '../design/resource-types.ts'
import { CloudflareAccountPanel } from '../optional/cloudflare-account/cloudflare-account-panel.tsx'
import { ResourceCommandsPanel } from '../optional/resource-commands/resource-commands-panel.tsx'
import { GraphHostContext } from '../views/runtime/graph/graph-host.ts'
import { ResourceConnections } from '../views/resource-state/resource-connections.tsx'
import { ResourceInventoryNotice } from '../views/resource-state/resource-inventory-notice.tsx'
import { InfrastructureViewsWorkspace } from '../views/workspace/infrastructure-views-workspace.tsx'
import type { CommandsPanelProps } from '../views/workspace/views-workspace-props.ts'
import { ResourceDetails } from './resource-details.tsx'
import { resolveSurface } from './resource-location.ts'
import { type DesignerController, openSavedView, resourceDataView } from './use-infrastructure-designer.ts'

type Props = { readonly designer: DesignerController }

/** The graph and what is open beside it, among the project's saved views. */
export function DesignerStage({ designer }: Props) {
  const { controller, graph, node, location, navigate, selectResource, readOnly } = designer
  const { surfaces, inventoryStatus, relationships, cloudflare } = controller
  if (!surfaces) return <StageContent designer={designer} />

  const selected = location.selected ?? undefined
  const surface = resolveSurface(location, surfaces)
  const isMissing = selected !== undefined && inventoryStatus?.missing.includes(selected)
  return (
    <GraphHostContext
      value={{
        graph,
        selected,
        onSelect: id => navigate({ ...location, selected: id, surface }),
        onOpen: id => selectResource(id, surface),
      }}
    >
      <InfrastructureViewsWorkspace
        gateway={surfaces}
        selected={selected}
        activeId={location.view === 'surface' ? location.surface : undefined}
        onOpen={id => openSavedView(designer, id)}
        readOnly={readOnly}
        dataView={resourceDataView(designer)}
        commandsPanel={commandsPanel}
        connectionAction={
          cloudflare &&
          node?.runtime?.cloudflare && (
            <CloudflareAccountPanel connection={cloudflare} triggerLabel="Open Cloudflare connection" />
          )
        }
        resourceContext={
          <>
            <ResourceInventoryNotice graph={graph} selected={selected} report={inventoryStatus} />
            {!isMissing && (
              <ResourceConnections
                graph={graph}
                selected={selected}
                report={relationships}
                onSelect={id => selectResource(id)}
              />
            )}
          </>
        }
      >
        <StageContent designer={designer} />
      </InfrastructureViewsWorkspace>
    </GraphHostContext>
  )
}

const commandsPanel = (props: CommandsPanelProps) => <ResourceCommandsPanel {...props} />

function StageContent({ designer }: Props) {
  const { graph, node, edge, location, navigate, readOnly, dispatch, selectEdge, empty } = designer
  return (
    <div className={`infra-stage ${stage}`}>
      <div {...stylex.props(styles.graph)}>
        {empty ? <EmptyDesign designer={designer} /> : <Graph designer={designer} />}
      </div>
      {node && location.view === 'details' && (
        <ResourceDetails
          key={`${node.id} ${designer.detailsEdit}`}
          node={node}
          startsEditing={designer.detailsEdit > 0}
          readOnly={readOnly}
          dispatch={dispatch}
          onClose={() => navigate(defaultProjectLocation)}
        />
      )}
      {edge && (
        <Inspector aria-label="Connection details">
          <ConnectionEditor
            key={`${edge.id} ${edge.from} ${edge.to}`}
            graph={graph}
            edge={edge}
            readOnly={readOnly}
            dispatch={dispatch}
            onClose={() => selectEdge(null)}
          />
        </Inspector>
      )}
    </div>
  )
}

const EmptyDesign = ({ designer: { readOnly, openTemplates } }: Props) => (
  <EmptyState
    icon="share"
    title="What are you building?"
    description={
      readOnly
        ? 'No resources yet.'
        : 'Describe your app in project chat. AI will fill in the design here as you work together.'
    }
    action={!readOnly && <SmallButton onClick={openTemplates}>Browse templates</SmallButton>}
  />
)

const renderIcon = (type: ResourceNodeType) => <MwIcon name={resourceTypeIcon[type]} />

const Graph = ({ designer }: Props) => (
  <InfrastructureCanvas
    graph={designer.graph}
    selected={designer.location.selected}
    selectedEdge={designer.selectedEdge}
    onSelect={id => designer.selectResource(id)}
    onSelectEdge={designer.selectConnection}
    onAdd={designer.openCatalog}
    onTemplates={designer.openTemplates}
    onOpenDetails={designer.editDetails}
    onConnectToNew={designer.connectToNew}
    renderIcon={renderIcon}
    readOnly={designer.readOnly}
    dispatch={designer.dispatch}
    list={designer.list}
    apiRef={designer.canvas}
    focused={designer.controller.focused}
  />
)

const styles = stylex.create({
  stage: {
    containerName: 'infra-stage',
    containerType: 'size',
    display: 'flex',
    flexBasis: 0,
    flexGrow: 1,
    minHeight: 0,
    minWidth: 0,
    overflow: 'hidden',
    position: 'relative',
  },
  graph: {
    display: 'flex',
    flexBasis: 0,
    flexDirection: 'column',
    flexGrow: 1,
    justifyContent: 'center',
    minHeight: 0,
    minWidth: 0,
  },
})

const { className: stage } = stylex.props(styles.stage)
