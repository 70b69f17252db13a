import * as stylex from '@stylexjs/stylex'
import { ReactFlowProvider, useReactFlow } from '@xyflow/react'
import {
  type MouseEvent,
  type ReactNode,
  type Ref,
  useEffect,
  useImperativeHandle,
  useMemo,
  useRef,
  useState,
} from 'react'
import { MenuContextTrigger } from '#kit/menus/menu/menu-parts.tsx'
import { MenuRoot } from '#kit/menus/menu/menu-root.tsx'
import { colorTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { Meta, Text } from '#design/type/text.tsx'
import { useSteady } from '#src/lib/use-steady.ts'
import type { DesignGraph } from '../design/design-graph.ts'
import { clampCoordinate, type DesignAction } from '../design/design-reducer.ts'
import { resourceTitles } from '../design/resource-titles.ts'
import type { ResourceNodeType } from '../design/resource-types.ts'
import { CanvasActionsMenu, type MenuTarget } from './canvas-menu.tsx'
import { type CanvasViewport, createCanvasViewport, WIDE_MARGIN } from './canvas-viewport.ts'
import { canConnect } from './connection-choices.ts'
import { isObserved } from './connection-kinds.ts'
import { FlowSurface } from './flow-surface.tsx'
import { ObservedConnections } from './observed-connections.tsx'
import type { Point } from './place-edge-labels.ts'
import { ResourceList } from './resource-list.tsx'
import { canBeReached } from './resource-node.tsx'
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
  /** Opens a resource's details from its menu. */
  readonly onOpenDetails?: (id: string) => void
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

type SurfaceProps = InfrastructureCanvasProps & { readonly titles: ReturnType<typeof resourceTitles> }

function GraphSurface(props: SurfaceProps) {
  const { graph, titles, selected, selectedEdge, readOnly, renderIcon, apiRef, focused = false } = props
  const { onSelect, onSelectEdge, onAdd, onTemplates, onConnectToNew, dispatch } = props
  const flow = useReactFlow()
  const surface = useRef<HTMLDivElement>(null)
  const viewport = useRef<CanvasViewport>(null)
  const [observed, setObserved] = useState<string | null>(null)
  const [pendingFrom, setPendingFrom] = useState<string>()
  const [menuTarget, setMenuTarget] = useState<MenuTarget & Point>({ x: 50, y: 80 })
  const endPending = () => setPendingFrom(undefined)

  const nodesById = useMemo(() => new Map(graph.nodes.map(node => [node.id, node])), [graph.nodes])
  const destinations = useMemo(
    () => new Set(pendingFrom === undefined || readOnly ? [] : destinationsFrom(graph, pendingFrom)),
    [graph, pendingFrom, readOnly],
  )

  const act = useSteady({
    openResource(id: string) {
      endPending()
      onSelect(id)
      viewport.current?.request(id)
    },
    moveResource: (id: string, x: number, y: number) => dispatch({ type: 'move', id, x, y }),
    beginConnection: (from: string) => !readOnly && setPendingFrom(from),
    endConnection(to: string) {
      if (pendingFrom === undefined) return
      if (destinations.has(to)) dispatch({ type: 'connect', from: pendingFrom, to })
      endPending()
    },
    inspectConnection(id: string, open: boolean) {
      endPending()
      const edge = graph.edges.find(other => other.id === id)
      if (!edge || !isObserved(edge)) {
        onSelectEdge(id, open)
        if (edge && open) viewport.current?.request(edge.from, edge.to)
        return
      }
      onSelectEdge(null)
      setObserved(id)
    },
  })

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
      fit: () => viewport.current?.fit(WIDE_MARGIN),
      center: (x, y) => viewport.current?.center(x, y),
    }),
    [],
  )

  const noteMenuTarget = (event: MouseEvent) => {
    const { nodeId, edgeId } = elementAt(event.target)
    const { x, y } = flow.screenToFlowPosition({ x: event.clientX, y: event.clientY })
    const edge = graph.edges.find(({ id }) => id === edgeId)
    setMenuTarget({ nodeId, edge, x: clampCoordinate(x), y: clampCoordinate(y) })
  }

  return (
    <div
      {...stylex.props(styles.canvas)}
      onPointerDownCapture={takeOver}
      onFocus={event => viewport.current?.reveal(event.target)}
      onKeyDown={event => {
        if (event.key !== 'Escape' || pendingFrom === undefined) return
        event.preventDefault()
        event.stopPropagation()
        endPending()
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
          <FlowSurface
            graph={graph}
            titles={titles}
            selected={selected}
            selectedEdge={selectedEdge}
            readOnly={readOnly}
            pendingFrom={pendingFrom}
            destinations={destinations}
            act={act}
            renderIcon={renderIcon}
            dispatch={dispatch}
            onConnectToNew={onConnectToNew}
            onPointerConnection={endPending}
            onPressEmpty={() => {
              endPending()
              onSelect(null)
              onSelectEdge(null)
            }}
            onTakeOver={takeOver}
          />
        </MenuContextTrigger>
        <CanvasActionsMenu
          target={menuTarget}
          readOnly={readOnly}
          onOpenResource={onSelect}
          onOpenDetails={props.onOpenDetails}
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
  )
}

const destinationsFrom = (graph: DesignGraph, from: string): readonly string[] =>
  graph.nodes.filter(({ id, type }) => canBeReached(type) && canConnect(graph, from, id)).map(({ id }) => id)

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
    <Meta className={status}>
      {readOnly
        ? 'Select the label for connection details.'
        : 'Drag an endpoint to reconnect. Select the label for details.'}
    </Meta>
  )
}

/** Too narrow for one line beside the zoom control. */
const NARROW = '@container infra-stage (max-width: 50rem)'

const styles = stylex.create({
  canvas: { height: '100%', minHeight: 0, minWidth: 0, position: 'relative', width: '100%' },
  surface: { height: '100%' },
  status: {
    backgroundColor: colorTokens.backgroundContent,
    insetBlockEnd: { default: spaceTokens.size2, [NARROW]: 52 },
    // Between the attribution and the zoom control, in the strip that a fitted graph leaves free.
    insetInlineEnd: { default: 148, [NARROW]: spaceTokens.size2 },
    insetInlineStart: { default: 68, [NARROW]: spaceTokens.size2 },
    width: 'fit-content',
    paddingBlock: spaceTokens.size1,
    paddingInline: spaceTokens.size2,
    pointerEvents: 'none',
    position: 'absolute',
    zIndex: 5,
  },
})

const { className: status } = stylex.props(styles.status)
