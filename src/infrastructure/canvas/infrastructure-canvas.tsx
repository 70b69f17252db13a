import './canvas.css'
import * as stylex from '@stylexjs/stylex'
import { Background, type Connection, ReactFlow, ReactFlowProvider, useReactFlow } from '@xyflow/react'
import {
  type ComponentProps,
  type MouseEvent,
  type ReactNode,
  type Ref,
  useEffect,
  useImperativeHandle,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react'
import { MenuContextTrigger } from '#kit/menus/menu/menu-parts.tsx'
import { MenuRoot } from '#kit/menus/menu/menu-root.tsx'
import { colorTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { Text } from '#design/type/text.tsx'
import { useSteady } from '#src/lib/use-steady.ts'
import { type DesignGraph, MAX_CONNECTIONS, MAX_COORDINATE } from '../design/design-graph.ts'
import { clampCoordinate, type DesignAction, newConnectionLabel } from '../design/design-reducer.ts'
import { resourceTitles } from '../design/resource-titles.ts'
import type { ResourceNodeType } from '../design/resource-types.ts'
import { CanvasContext } from './canvas-context.ts'
import { CanvasMenu, type MenuTarget } from './canvas-menu.tsx'
import { type CanvasViewport, createCanvasViewport, MAX_ZOOM, MIN_ZOOM } from './canvas-viewport.ts'
import { ConnectionEdge, type FlowConnection } from './connection-edge.tsx'
import { isObserved } from './connection-kinds.ts'
import { createConnectionLabels } from './connection-labels.ts'
import { createConnectionRouter } from './connection-router.ts'
import { createConnectionTrace } from './connection-trace.ts'
import { flowElements } from './flow-elements.ts'
import { ObservedConnections } from './observed-connections.tsx'
import type { Point } from './place-edge-labels.ts'
import { ResourceList } from './resource-list.tsx'
import { canBeReached, type FlowResource, ResourceNode } from './resource-node.tsx'
import { ZoomControl } from './zoom-control.tsx'

export type CanvasHandle = {
  readonly fit: () => void
  /** In the graph's own coordinates. */
  readonly center: (x: number, y: number) => void
}

export type InfrastructureCanvasProps = {
  readonly graph: DesignGraph
  readonly selected: string | null
  readonly selectedEdge: string | null
  readonly onSelect: (id: string | null) => void
  /** With `open`, the connection can be edited. */
  readonly onSelectEdge: (id: string | null, open?: boolean) => void
  readonly onAdd: (at: Point) => void
  /** A connection was drawn to where no resource is. */
  readonly onConnectToNew?: (from: string, at: Point) => void
  readonly onTemplates: () => void
  readonly renderIcon: (type: ResourceNodeType) => ReactNode
  readonly readOnly: boolean
  readonly dispatch: (action: DesignAction) => void
  /** Plain rows in place of the graph. */
  readonly list?: boolean
  readonly apiRef?: Ref<CanvasHandle>
  /** The graph is shown larger. */
  readonly focused?: boolean
}

/** The design as boxes and arrows. It changes nothing itself: edits come back as a new graph. */
export function InfrastructureCanvas(props: InfrastructureCanvasProps) {
  const { graph, list = false, onSelect, renderIcon } = props
  const titles = useMemo(() => resourceTitles(graph.nodes), [graph.nodes])
  if (list) return <ResourceList nodes={graph.nodes} titles={titles} renderIcon={renderIcon} onSelect={onSelect} />
  return (
    <ReactFlowProvider>
      <GraphSurface {...props} titles={titles} />
    </ReactFlowProvider>
  )
}

const startWorker = () => new Worker(new URL('./route-worker.ts', import.meta.url), { type: 'module' })

type Dragged = Point & { readonly id: string }
type SurfaceProps = InfrastructureCanvasProps & { readonly titles: ReturnType<typeof resourceTitles> }

function GraphSurface(props: SurfaceProps) {
  const { graph, titles, selected, selectedEdge, readOnly, renderIcon, apiRef, focused = false } = props
  const { onSelect, onSelectEdge, onAdd, onTemplates, onConnectToNew, dispatch } = props
  const flow = useReactFlow()
  const surface = useRef<HTMLDivElement>(null)
  const viewport = useRef<CanvasViewport>(null)
  /** The connection whose end is being dragged. */
  const reconnecting = useRef<string>(undefined)
  const [observed, setObserved] = useState<string | null>(null)
  const [dragged, setDragged] = useState<Dragged>()
  const [pendingFrom, setPendingFrom] = useState<string>()
  const [menuTarget, setMenuTarget] = useState<MenuTarget & Point>({ x: 50, y: 80 })

  const shownGraph = useMemo(() => withDragged(graph, dragged), [graph, dragged])
  const nodesById = useMemo(() => new Map(graph.nodes.map(node => [node.id, node])), [graph.nodes])
  const destinations = useMemo(
    () => (pendingFrom === undefined || readOnly ? new Set<string>() : destinationsFrom(graph, pendingFrom)),
    [graph, pendingFrom, readOnly],
  )

  const canConnect = (from: string, to: string) =>
    !readOnly &&
    (reconnecting.current !== undefined || graph.edges.length < MAX_CONNECTIONS) &&
    newConnectionLabel(graph, from, to, reconnecting.current) !== undefined

  const act = useSteady({
    openResource(id: string) {
      setPendingFrom(undefined)
      onSelect(id)
      viewport.current?.request(id)
    },
    moveResource: (id: string, x: number, y: number) => dispatch({ type: 'move', id, x, y }),
    beginConnection: (from: string) => !readOnly && setPendingFrom(from),
    endConnection(to: string) {
      if (pendingFrom === undefined) return
      if (canConnect(pendingFrom, to)) dispatch({ type: 'connect', from: pendingFrom, to })
      setPendingFrom(undefined)
    },
    inspectConnection(id: string, open: boolean) {
      setPendingFrom(undefined)
      const edge = graph.edges.find(other => other.id === id)
      if (!edge || !isObserved(edge)) return onSelectEdge(id, open)
      onSelectEdge(null)
      setObserved(id)
    },
  })

  const [own] = useState(() => ({
    toFlow: flowElements(),
    router: createConnectionRouter(startWorker),
    labels: createConnectionLabels(),
    trace: createConnectionTrace(),
  }))
  const parts = useMemo(() => ({ ...own, act, renderIcon }), [own, act, renderIcon])
  const { nodes, edges } = useMemo(
    () => own.toFlow({ graph: shownGraph, titles, selected, selectedEdge, readOnly, pendingFrom, destinations }),
    [own, shownGraph, titles, selected, selectedEdge, readOnly, pendingFrom, destinations],
  )

  useLayoutEffect(() => {
    own.router.setBoxes(shownGraph.nodes)
    own.labels.setBoxes(shownGraph.nodes)
  }, [own, shownGraph.nodes])
  useEffect(() => own.trace.keepOnly(id => nodesById.has(id)), [own, nodesById])
  useEffect(() => () => own.router.stop(), [own])

  useEffect(() => {
    if (!surface.current) return undefined
    const current = createCanvasViewport(surface.current, flow)
    viewport.current = current
    return () => {
      current.stop()
      viewport.current = null
    }
  }, [flow])
  useEffect(() => viewport.current?.startOver(), [focused])
  const fit = () => viewport.current?.fit()
  const takeOver = () => viewport.current?.cancel()
  useImperativeHandle(
    apiRef,
    () => ({
      fit() {
        viewport.current?.cancel()
        void flow.fitView({ padding: 0.2, maxZoom: 1 })
      },
      center: (x, y) => viewport.current?.center(x, y),
    }),
    [flow],
  )

  const placeOf = ({ clientX: x, clientY: y }: { readonly clientX: number; readonly clientY: number }): Point => {
    const place = flow.screenToFlowPosition({ x, y })
    return { x: clampCoordinate(place.x), y: clampCoordinate(place.y) }
  }
  const noteMenuTarget = (event: MouseEvent) => {
    const { nodeId, edgeId } = elementAt(event.target)
    setMenuTarget({ nodeId, edge: graph.edges.find(({ id }) => id === edgeId), ...placeOf(event) })
  }

  const events: ComponentProps<typeof ReactFlow<FlowResource, FlowConnection>> = {
    onNodesChange(changes) {
      for (const change of changes) {
        if (change.type === 'position' && change.dragging && change.position) {
          setDragged({ id: change.id, ...change.position })
        }
      }
    },
    onNodeDragStop(_, { id, position }) {
      if (!readOnly) dispatch({ type: 'move', id, ...position })
      setDragged(undefined)
    },
    // Without these, nobody could press a box that can't be moved.
    onNodeMouseEnter: (_, { id }) => own.trace.hover(id),
    onNodeMouseLeave: () => own.trace.hover(undefined),
    isValidConnection: ({ source, target }) => canConnect(source, target),
    onConnect({ source, target }: Connection) {
      if (canConnect(source, target)) dispatch({ type: 'connect', from: source, to: target })
      setPendingFrom(undefined)
    },
    onConnectEnd(event, { isValid, toNode, fromHandle }) {
      const isNew = !readOnly && !isValid && !toNode && fromHandle?.type === 'source' && !reconnecting.current
      const pointer = 'changedTouches' in event ? event.changedTouches[0] : event
      if (!isNew || !pointer || !onConnectToNew) return
      const under = document.elementFromPoint(pointer.clientX, pointer.clientY)
      if (!under?.matches('.react-flow__pane')) return
      setPendingFrom(undefined)
      onConnectToNew(fromHandle.nodeId, placeOf(pointer))
    },
    onReconnectStart: (_, { id }) => (reconnecting.current = id),
    onReconnect({ id }, { source, target }) {
      if (canConnect(source, target)) dispatch({ type: 'reconnect', id, from: source, to: target })
    },
    onReconnectEnd: () => (reconnecting.current = undefined),
    onEdgeClick: (_, { id }) => act.inspectConnection(id, false),
    onPaneClick() {
      setPendingFrom(undefined)
      onSelect(null)
      onSelectEdge(null)
    },
    onMoveStart: event => event && takeOver(),
  }

  return (
    <CanvasContext value={parts}>
      <div
        {...stylex.props(styles.canvas)}
        onPointerDownCapture={takeOver}
        onKeyDown={event => {
          if (event.key !== 'Escape' || pendingFrom === undefined) return
          event.preventDefault()
          event.stopPropagation()
          setPendingFrom(undefined)
        }}
      >
        <MenuRoot>
          <MenuContextTrigger
            role="group"
            aria-label="Infrastructure canvas actions"
            ref={surface}
            onContextMenu={noteMenuTarget}
            {...stylex.props(styles.surface)}
          >
            <ReactFlow
              {...events}
              {...settings}
              aria-label="Infrastructure graph"
              nodes={nodes}
              edges={edges}
              nodesDraggable={!readOnly}
              nodesConnectable={!readOnly}
              edgesReconnectable={!readOnly}
            >
              <Background gap={24} size={1} color="var(--mw-semantic-color-border-default)" />
            </ReactFlow>
          </MenuContextTrigger>
          <CanvasMenu
            target={menuTarget}
            readOnly={readOnly}
            onOpenResource={onSelect}
            onRemoveResource={id => {
              dispatch({ type: 'remove', id })
              onSelect(null)
            }}
            onInspect={({ id }) => act.inspectConnection(id, true)}
            onDisconnect={id => {
              dispatch({ type: 'disconnect', id })
              onSelectEdge(null)
            }}
            onAdd={() => onAdd({ x: menuTarget.x, y: menuTarget.y })}
            onTemplates={onTemplates}
            onFit={fit}
          />
        </MenuRoot>
        <StatusLine
          readOnly={readOnly}
          pending={pendingFrom !== undefined}
          hasDestination={destinations.size > 0}
          hasSelection={selectedEdge !== null}
        />
        <ZoomControl onTakeOver={takeOver} onFit={fit} />
        <ObservedConnections observed={observed} onObserve={setObserved} edges={graph.edges} nodes={nodesById} />
      </div>
    </CanvasContext>
  )
}

const settings = {
  nodeTypes: { resource: ResourceNode },
  edgeTypes: { connection: ConnectionEdge },
  minZoom: MIN_ZOOM,
  maxZoom: MAX_ZOOM,
  nodeExtent: [
    [-MAX_COORDINATE, -MAX_COORDINATE],
    [MAX_COORDINATE, MAX_COORDINATE],
  ],
  deleteKeyCode: null,
  selectionKeyCode: null,
  multiSelectionKeyCode: null,
  zoomActivationKeyCode: 'Control',
  panOnScroll: true,
  panOnDrag: [0, 1],
  zoomOnDoubleClick: false,
  connectOnClick: false,
  elementsSelectable: false,
  nodesFocusable: false,
  edgesFocusable: false,
  disableKeyboardA11y: true,
  attributionPosition: 'bottom-left',
} as const satisfies ComponentProps<typeof ReactFlow>

function withDragged(graph: DesignGraph, dragged: Dragged | undefined): DesignGraph {
  if (!dragged) return graph
  return { ...graph, nodes: graph.nodes.map(node => (node.id === dragged.id ? { ...node, ...dragged } : node)) }
}

function destinationsFrom(graph: DesignGraph, from: string): ReadonlySet<string> {
  if (graph.edges.length >= MAX_CONNECTIONS) return new Set()
  const fitting = graph.nodes.filter(({ id, type }) => canBeReached(type) && newConnectionLabel(graph, from, id))
  return new Set(fitting.map(({ id }) => id))
}

function elementAt(target: EventTarget) {
  const element = target instanceof Element ? target : null
  const edge = element?.closest('.react-flow__edge, [data-connection]')
  return {
    nodeId: element?.closest('.react-flow__node')?.getAttribute('data-id') ?? undefined,
    edgeId: edge?.getAttribute('data-connection') ?? edge?.getAttribute('data-id'),
  }
}

type StatusProps = {
  readonly readOnly: boolean
  readonly pending: boolean
  readonly hasDestination: boolean
  readonly hasSelection: boolean
}

function StatusLine({ readOnly, pending, hasDestination, hasSelection }: StatusProps) {
  if (pending && !readOnly) {
    return (
      <Text variant="metadata" role="status" className={status}>
        {hasDestination
          ? 'Tab to a destination dot and press Enter. Escape cancels.'
          : 'No available destination. Add a resource or press Escape.'}
      </Text>
    )
  }
  if (!hasSelection || pending) return null
  return (
    <Text variant="metadata" muted className={status}>
      {readOnly
        ? 'Select the label for connection details.'
        : 'Drag an endpoint to reconnect. Select the label for details.'}
    </Text>
  )
}

const styles = stylex.create({
  canvas: { height: '100%', minHeight: 0, minWidth: 0, position: 'relative', width: '100%' },
  surface: {
    '--xy-attribution-background-color': 'transparent',
    '--xy-connectionline-stroke': colorTokens.borderAccent,
    '--xy-connectionline-stroke-width': 2,
    '--xy-handle-background-color': 'transparent',
    height: '100%',
  },
  status: {
    backgroundColor: colorTokens.backgroundContent,
    // Above the attribution.
    insetBlockEnd: spaceTokens.size8,
    insetInlineStart: spaceTokens.size3,
    maxWidth: '60%',
    paddingBlock: spaceTokens.size1,
    paddingInline: spaceTokens.size2,
    pointerEvents: 'none',
    position: 'absolute',
    zIndex: 5,
  },
})

const { className: status } = stylex.props(styles.status)
