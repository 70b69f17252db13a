import { routeSmartEdgeBatch } from '@tisoap/react-flow-smart-edge'
import { Position } from '@xyflow/react'
import { BOX_HEIGHT, BOX_WIDTH } from '../design/resource-box.ts'
import type { RouteAnswer, RouteBatch } from './connection-router.ts'
import type { Side } from './connection-ends.ts'

/** How near a line comes to a box that isn't its own. */
const CLEARANCE = 24
/** The grid's step. With a coarser one, no line finds its way between boxes that were arranged. */
const GRID = 6

const positions: Readonly<Record<Side, Position>> = {
  left: Position.Left,
  right: Position.Right,
  top: Position.Top,
  bottom: Position.Bottom,
}

addEventListener('message', ({ data }: MessageEvent<RouteBatch>) => {
  const nodes = data.boxes.map(({ id, x, y }) => ({
    id,
    position: { x, y },
    measured: { width: BOX_WIDTH, height: BOX_HEIGHT },
    data: {},
  }))
  const lines = data.lines.map(({ id, from, to, start, end }) => ({
    id,
    source: from,
    target: to,
    sourceX: start.x,
    sourceY: start.y,
    sourcePosition: positions[start.side],
    targetX: end.x,
    targetY: end.y,
    targetPosition: positions[end.side],
    preset: 'bezier' as const,
    options: { nodePadding: CLEARANCE, gridRatio: GRID },
  }))
  const routes = routeSmartEdgeBatch(nodes, lines)
  const answer: RouteAnswer = lines.map(({ id }) => {
    const route = routes[id]
    return route?.kind === 'routed' ? route.points : undefined
  })
  postMessage(answer)
})
