import * as stylex from '@stylexjs/stylex'
import { BaseEdge, type Edge, type EdgeProps, getBezierPath } from '@xyflow/react'
import { useEffect, useLayoutEffect, useMemo, useRef, useSyncExternalStore } from 'react'
import { createPortal } from 'react-dom'
import { Button } from '#design/button/button.tsx'
import { colorTokens, cornerTokens } from '#design/tokens/tokens.stylex.ts'
import { useCanvasParts } from './canvas-context.ts'
import { traceAttributes } from './connection-trace.ts'
import type { Point, Polyline } from './place-edge-labels.ts'

export type ConnectionData = {
  readonly text: string
  readonly name: string
  readonly hint: string
  /** Where on the line the label would like to stand. */
  readonly fraction: number
  readonly dashed: boolean
}
export type FlowConnection = Edge<ConnectionData, 'connection'>

/** A line around the boxes between two resources; a plain curve until there is a way. */
export function ConnectionEdge(props: EdgeProps<FlowConnection>) {
  const { id, source, target, sourceX, sourceY, targetX, targetY, sourcePosition, targetPosition, selected } = props
  const { markerEnd, interactionWidth, data } = props
  const { router, trace } = useCanvasParts()
  const group = useRef<SVGGElement>(null)

  useLayoutEffect(() => {
    router.setLine({
      id,
      from: source,
      to: target,
      start: { x: sourceX, y: sourceY, side: sourcePosition },
      end: { x: targetX, y: targetY, side: targetPosition },
    })
  }, [router, id, source, target, sourceX, sourceY, targetX, targetY, sourcePosition, targetPosition])
  useEffect(() => () => router.removeLine(id), [router, id])
  useLayoutEffect(() => trace.follow(group.current), [trace, source, target])

  const way = useSyncExternalStore(
    useMemo(() => listener => router.subscribe(id, listener), [router, id]),
    () => router.pointsOf(id),
  )
  const { points, path } = useMemo(() => {
    const start = [sourceX, sourceY]
    const end = [targetX, targetY]
    if (way) {
      const points = [start, ...way, end]
      return { points, path: smoothPath(points) }
    }
    const [path, x, y] = getBezierPath({ sourceX, sourceY, sourcePosition, targetX, targetY, targetPosition })
    return { points: [start, [x, y], end], path }
  }, [way, sourceX, sourceY, targetX, targetY, sourcePosition, targetPosition])

  return (
    <g
      ref={group}
      {...traceAttributes(source, target)}
      {...stylex.props(styles.connection, selected && styles.selected)}
    >
      <BaseEdge
        id={id}
        path={path}
        markerEnd={markerEnd}
        interactionWidth={interactionWidth}
        // A press hits the gaps too.
        className={data?.dashed ? dashedLine : undefined}
      />
      {data && <ConnectionEdgeLabel {...{ id, data, points, selected }} from={source} to={target} />}
    </g>
  )
}

/** A curve that touches the middle of each stretch. */
function smoothPath(points: Polyline): string {
  const [first = [], ...rest] = points
  let path = `M${first.join()}`
  let [fromX = 0, fromY = 0] = first
  for (const [index, [x = 0, y = 0]] of rest.entries()) {
    const middle = `${(fromX + x) / 2},${(fromY + y) / 2}`
    path += index === 0 ? `L${middle}` : ` ${middle}`
    if (index < rest.length - 1) path += `Q${x},${y}`
    else path += `L${x},${y}`
    fromX = x
    fromY = y
  }
  return path
}

type LabelProps = {
  readonly id: string
  readonly from: string
  readonly to: string
  readonly data: ConnectionData
  readonly points: Polyline
  readonly selected?: boolean
}

function ConnectionEdgeLabel({ id, from, to, data, points, selected }: LabelProps) {
  const { text, name, hint, fraction } = data
  const { labels, trace, act, labelLayer } = useCanvasParts()
  const label = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => labels.setRoute({ id, points, fraction }), [labels, id, points, fraction])
  useEffect(() => () => labels.removeRoute(id), [labels, id])
  useLayoutEffect(() => trace.follow(label.current), [trace, from, to, labelLayer])
  const placed = useSyncExternalStore(
    useMemo(() => listener => labels.subscribe(id, listener), [labels, id]),
    () => labels.pointOf(id),
  )
  const { x, y } = placed ?? middleOf(points)
  const button = useMemo(
    () => (
      <Button
        variant="secondary"
        size="extra-small"
        aria-label={name}
        title={hint}
        onClick={() => act.inspectConnection(id, true)}
        {...stylex.props(styles.button)}
      >
        <span {...stylex.props(styles.text)}>{text}</span>
      </Button>
    ),
    [name, hint, text, id, act],
  )
  return (
    <>
      {placed?.anchor && (
        <path d={`M${placed.anchor.x},${placed.anchor.y}L${x},${y}`} className={`infra-edge-label-leader ${leader}`} />
      )}
      {labelLayer &&
        createPortal(
          <div
            ref={label}
            data-connection={id}
            {...traceAttributes(from, to)}
            className={`infra-edge-label nodrag nopan ${labelBox}`}
            style={{
              transform: `translate(-50%, -50%) translate(${x}px, ${y}px)`,
              zIndex: selected ? 1 : undefined,
            }}
            // Else a press would also be one on the line, which holds the label in React's tree.
            onClick={event => event.stopPropagation()}
          >
            {button}
          </div>,
          labelLayer,
        )}
    </>
  )
}

function middleOf(points: Polyline): Point {
  const [x = 0, y = 0] = points[Math.floor(points.length / 2)] ?? []
  return { x, y }
}

const MUTED = ':is([data-traced="false"])'
const TRACED = ':is([data-traced="true"])'

const styles = stylex.create({
  connection: {
    '--xy-edge-stroke': { default: colorTokens.textMuted, [TRACED]: colorTokens.borderAccent },
    '--xy-edge-stroke-selected': colorTokens.borderAccent,
    '--xy-edge-stroke-width': { default: 1.5, [TRACED]: 2.5 },
    opacity: { default: 1, [MUTED]: 0.3 },
  },
  selected: { '--xy-edge-stroke-width': 2.5, opacity: 1 },
  dashed: { strokeDasharray: '5 4' },
  leader: {
    fill: 'none',
    pointerEvents: 'none',
    stroke: 'var(--xy-edge-stroke)',
    strokeWidth: 1,
  },
  label: {
    '--label-opacity': { default: 1, [MUTED]: 0.3 },
    outlineColor: colorTokens.borderAccent,
    outlineStyle: { default: 'none', [TRACED]: 'solid' },
    outlineWidth: 1,
    // The line doesn't run through the words, also while these are muted.
    backgroundColor: colorTokens.backgroundContent,
    borderRadius: cornerTokens.cornerFull,
    pointerEvents: 'all',
    position: 'absolute',
    zIndex: { default: 0, [TRACED]: 1 },
  },
  button: { maxWidth: 200, opacity: 'var(--label-opacity)' },
  text: { display: 'block', minWidth: 0, overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' },
})

const { className: dashedLine } = stylex.props(styles.dashed)
const { className: leader } = stylex.props(styles.leader)
const { className: labelBox } = stylex.props(styles.label)
