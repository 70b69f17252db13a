import './canvas.css'
import * as stylex from '@stylexjs/stylex'
import { Background, ReactFlow, useReactFlow, useStore } from '@xyflow/react'
import { type ComponentProps, type ReactNode, useLayoutEffect, useMemo, useRef, useState } from 'react'
import { colorTokens } from '#design/tokens/tokens.stylex.ts'
import { useSteady } from '#src/lib/use-steady.ts'
import { type DesignGraph, MAX_COORDINATE } from '../design/design-graph.ts'
import { clampCoordinate, type DesignAction } from '../design/design-reducer.ts'
import type { resourceTitles } from '../design/resource-titles.ts'
import type { ResourceNodeType } from '../design/resource-types.ts'
import { type CanvasActions, CanvasContext } from './canvas-context.ts'
import { MAX_ZOOM, MIN_ZOOM } from './canvas-viewport.ts'
import { canConnect } from './connection-choices.ts'
import { ConnectionEdge, type FlowConnection } from './connection-edge.tsx'
import { createConnectionLabels } from './connection-labels.ts'
import { createConnectionRouter } from './connection-router.ts'
import { createConnectionTrace } from './connection-trace.ts'
import { flowElements } from './flow-elements.ts'
import type { Point } from './place-edge-labels.ts'
import { type FlowResource, ResourceNode } from './resource-node.tsx'

type FlowSurfaceProps = {
  readonly graph: DesignGraph
  readonly titles: ReturnType<typeof resourceTitles>
  readonly selected: string | null
  readonly selectedEdge: string | null
  readonly readOnly: boolean
  /** Where a connection begins that is drawn with the keys, and where it may end. */
  readonly pendingFrom: string | undefined
  readonly destinations: ReadonlySet<string>
  readonly act: CanvasActions
  readonly renderIcon: (type: ResourceNodeType) => ReactNode
  readonly dispatch: (action: DesignAction) => void
  readonly onConnectToNew?: (from: string, at: Point) => void
  /** A connection was drawn with the pointer, so the one of the keys ends. */
  readonly onPointerConnection: () => void
  readonly onPressEmpty: () => void
  /** The person moves the view. */
  readonly onTakeOver: () => void
}

/** On a smaller canvas nearly everything lies so close to an edge that it would move away from a line that is drawn there. */
const SMALL = 400

type Dragged = Point & { readonly id: string }
type Events = ComponentProps<typeof ReactFlow<FlowResource, FlowConnection>>

const startWorker = () => new Worker(new URL('./route-worker.ts', import.meta.url), { type: 'module' })

/** The boxes and arrows themselves. A dragged box is drawn here alone, and the graph hears of it when it is let go. */
export function FlowSurface(props: FlowSurfaceProps) {
  const { graph, titles, selected, selectedEdge, readOnly, pendingFrom, destinations, act, renderIcon } = props
  const { dispatch, onConnectToNew, onPointerConnection, onTakeOver } = props
  const { screenToFlowPosition } = useReactFlow()
  const isSmall = useStore(({ width, height }) => Math.min(width, height) < SMALL)
  const surface = useRef<HTMLDivElement>(null)
  /** The connection whose end is being dragged. */
  const reconnecting = useRef<string>(undefined)
  const [dragged, setDragged] = useState<Dragged>()
  const [labelLayer, setLabelLayer] = useState<Element | null>(null)
  const [own] = useState(() => ({
    toFlow: flowElements(),
    router: createConnectionRouter(startWorker),
    labels: createConnectionLabels(),
    trace: createConnectionTrace(),
  }))
  const { router, labels, trace, toFlow } = own

  const shown = useMemo(() => withDragged(graph, dragged), [graph, dragged])
  const { nodes, edges } = useMemo(
    () => toFlow({ graph: shown, titles, selected, selectedEdge, readOnly, pendingFrom, destinations }),
    [toFlow, shown, titles, selected, selectedEdge, readOnly, pendingFrom, destinations],
  )
  const parts = useMemo(
    () => ({ router, labels, trace, act, renderIcon, labelLayer }),
    [router, labels, trace, act, renderIcon, labelLayer],
  )
  useLayoutEffect(() => {
    router.setBoxes(shown.nodes)
    labels.setBoxes(shown.nodes)
  }, [router, labels, shown.nodes])
  useLayoutEffect(() => trace.keepOnly(new Set(graph.nodes.map(({ id }) => id))), [trace, graph.nodes])
  useLayoutEffect(() => () => router.stop(), [router])

  const fits = (from: string, to: string) => !readOnly && canConnect(graph, from, to, reconnecting.current)
  function connect(from: string, to: string) {
    if (fits(from, to)) dispatch({ type: 'connect', from, to })
    onPointerConnection()
  }

  // If one of them changed, every box and every line would be drawn again.
  const events = useSteady({
    // The library's own way to this layer looks for it again for each label whenever something moves.
    onInit: () => setLabelLayer(surface.current?.querySelector('.react-flow__edgelabel-renderer') ?? null),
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
    onNodeMouseEnter: (_, { id }) => trace.hover(id),
    onNodeMouseLeave: () => trace.hover(undefined),
    isValidConnection: ({ source, target }) => fits(source, target),
    onConnect: ({ source, target }) => connect(source, target),
    onConnectEnd(event, { isValid, toNode, fromHandle }) {
      if (readOnly || isValid || fromHandle?.type !== 'source' || reconnecting.current) return
      const { x, y, element, box } = droppedAt(event)
      if (box) return connect(fromHandle.nodeId, box)
      if (toNode || !onConnectToNew || !element?.matches('.react-flow__pane')) return
      onPointerConnection()
      const place = screenToFlowPosition({ x, y })
      onConnectToNew(fromHandle.nodeId, { x: clampCoordinate(place.x), y: clampCoordinate(place.y) })
    },
    onReconnectStart: (_, { id }) => (reconnecting.current = id),
    onReconnect({ id }, { source, target }) {
      if (fits(source, target)) dispatch({ type: 'reconnect', id, from: source, to: target })
    },
    onReconnectEnd(event, { id, source, target }, fixedEnd, { isValid }) {
      const { box } = droppedAt(event)
      const [from, to] = fixedEnd === 'source' ? [source, box] : [box, target]
      if (!isValid && from && to && fits(from, to)) dispatch({ type: 'reconnect', id, from, to })
      reconnecting.current = undefined
    },
    onEdgeClick: (_, { id }) => act.inspectConnection(id, false),
    onPaneClick: props.onPressEmpty,
    onMoveStart: event => event && onTakeOver(),
  } satisfies Events)
  return (
    <CanvasContext value={parts}>
      <ReactFlow
        {...events}
        {...settings}
        ref={surface}
        aria-label="Infrastructure graph"
        nodes={nodes}
        edges={edges}
        nodesDraggable={!readOnly}
        nodesConnectable={!readOnly}
        edgesReconnectable={!readOnly}
        autoPanOnConnect={!isSmall}
        {...stylex.props(styles.flow)}
      >
        <Background gap={24} size={1} color="var(--mw-semantic-color-border-default)" />
      </ReactFlow>
    </CanvasContext>
  )
}

function droppedAt(event: MouseEvent | TouchEvent) {
  const { clientX: x = 0, clientY: y = 0 } = 'changedTouches' in event ? (event.changedTouches[0] ?? {}) : event
  const element = document.elementFromPoint(x, y)
  // The dots are small where all boxes are to be seen, so any place on a box will do.
  return { x, y, element, box: element?.closest('.react-flow__node')?.getAttribute('data-id') }
}

function withDragged(graph: DesignGraph, dragged: Dragged | undefined): DesignGraph {
  if (!dragged) return graph
  return { ...graph, nodes: graph.nodes.map(node => (node.id === dragged.id ? { ...node, ...dragged } : node)) }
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

const styles = stylex.create({
  flow: {
    '--xy-attribution-background-color': 'transparent',
    '--xy-connectionline-stroke': colorTokens.borderAccent,
    '--xy-connectionline-stroke-width': 2,
    '--xy-handle-background-color': 'transparent',
  },
})
