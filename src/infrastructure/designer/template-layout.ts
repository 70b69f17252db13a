import type { AppTemplate } from '../design/app-templates.ts'

type Graph = { readonly nodes: readonly { readonly id: string }[]; readonly edges: AppTemplate['edges'] }
type Box = { readonly id: string; readonly x: number; readonly y: number; readonly width: number }
type TemplateLayout = {
  readonly height: number
  readonly boxes: readonly Box[]
  /** A curve for each connection. */
  readonly lines: readonly string[]
}

export const BOX_HEIGHT = 88
const STACKED_ROW = 112
const SIDE_ROW = 96
const TOP = 12
/** Below this, two levels stand side by side. */
const NARROW = 360

/** Lays a template's resources out in levels, each below or beside those that it is used by. */
export function templateLayout(graph: Graph, width: number): TemplateLayout {
  const levels = levelsOf(graph)
  const isSideBySide = width < NARROW && levels.length === 2 && graph.nodes.length > 2
  const { height, boxes } = isSideBySide ? sideBySide(levels, width) : stacked(levels, width)
  const byId = new Map(boxes.map(box => [box.id, box]))
  const lines = graph.edges.flatMap(({ from, to }) => {
    const source = byId.get(from)
    const target = byId.get(to)
    if (!source || !target) return []
    return (isSideBySide ? across : down)(source, target)
  })
  return { height, boxes, lines }
}

function levelsOf({ nodes, edges }: Graph): readonly (readonly string[])[] {
  const levels = new Map(nodes.map(({ id }) => [id, 0]))
  // A circle would go on for ever.
  for (const _ of nodes) {
    for (const { from, to } of edges) {
      const next = Math.max(levels.get(to) ?? 0, (levels.get(from) ?? 0) + 1)
      levels.set(to, Math.min(next, nodes.length - 1))
    }
  }
  const count = Math.max(0, ...levels.values()) + 1
  return Array.from({ length: count }, (_, level) =>
    nodes.filter(({ id }) => levels.get(id) === level).map(({ id }) => id),
  )
}

type Boxes = Omit<TemplateLayout, 'lines'>

function stacked(levels: readonly (readonly string[])[], width: number): Boxes {
  const perRow = Math.max(1, Math.floor((width - 24) / 132))
  let top = 0
  const boxes = levels.flatMap(level => {
    const levelTop = top
    top += Math.ceil(level.length / perRow) * STACKED_ROW
    return level.map((id, index): Box => {
      const row = Math.floor(index / perRow)
      const inRow = Math.min(perRow, level.length - row * perRow)
      const widest = Math.min(180, width - 32)
      const boxWidth = inRow > 1 ? Math.min(widest, (width - 24) / inRow - 8) : widest
      const place = (index % perRow) - (inRow - 1) / 2
      return {
        id,
        x: width / 2 + place * (boxWidth + 12) - boxWidth / 2,
        y: TOP + levelTop + row * STACKED_ROW,
        width: boxWidth,
      }
    })
  })
  return { height: top, boxes }
}

function sideBySide(levels: readonly (readonly string[])[], width: number): Boxes {
  const boxWidth = Math.max(110, (width - 42) / 2)
  const height = SIDE_ROW * Math.max(...levels.map(level => level.length)) + TOP
  const boxes = levels.flatMap((level, column) =>
    level.map((id, index) => ({
      id,
      x: 8 + column * (boxWidth + 26),
      y: TOP + index * SIDE_ROW + (level.length === 1 ? (height - SIDE_ROW) / 2 : 0),
      width: boxWidth,
    })),
  )
  return { height, boxes }
}

function down(source: Box, target: Box): string {
  const x = source.x + source.width / 2
  const y = source.y + BOX_HEIGHT
  const endX = target.x + target.width / 2
  const middle = (y + target.y) / 2
  return `M${x},${y}C${x},${middle} ${endX},${middle} ${endX},${target.y}`
}

function across(source: Box, target: Box): string {
  const x = source.x + source.width
  const y = source.y + BOX_HEIGHT / 2
  const endY = target.y + BOX_HEIGHT / 2
  const middle = (x + target.x) / 2
  return `M${x},${y}C${middle},${y} ${middle},${endY} ${target.x},${endY}`
}
