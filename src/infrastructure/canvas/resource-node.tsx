import * as stylex from '@stylexjs/stylex'
import { Handle, type Node, type NodeHandle, type NodeProps, Position } from '@xyflow/react'
import type { ComponentProps, CSSProperties, KeyboardEvent } from 'react'
import { hairlines } from '#design/styles/hairlines.ts'
import { ButtonRoot } from '#kit/controls/button/button-root.tsx'
import { Button } from '#design/button/button.tsx'
import { focusStyles } from '#design/styles/focus-styles.ts'
import { surfaceStyles } from '#design/styles/surface-styles.ts'
import { colorTokens, cornerTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { typography } from '#design/type/typography.ts'
import { connectionLabel } from '../design/connection-label.ts'
import type { DesignNode } from '../design/design-graph.ts'
import { clampCoordinate } from '../design/design-reducer.ts'
import { BOX_HEIGHT, BOX_WIDTH } from '../design/resource-box.ts'
import type { ResourceTitle } from '../design/resource-titles.ts'
import { type ResourceNodeType, resourceTypes } from '../design/resource-types.ts'
import { useCanvasParts } from './canvas-context.ts'
import type { HandleSides, Side } from './connection-ends.ts'
import { secondLine } from './resource-words.ts'

export type ResourceData = {
  readonly node: DesignNode
  readonly shown: ResourceTitle
  readonly sides: HandleSides
  readonly selected: boolean
  readonly editable: boolean
  /** A connection that is drawn with the keys begins here. */
  readonly isSource: boolean
  /** It may end here. */
  readonly isDestination: boolean
}
export type FlowResource = Node<ResourceData, 'resource'>

export const canBeReached = (type: ResourceNodeType) => resourceTypes.some(from => connectionLabel(from.type, type))
const canReach = (type: ResourceNodeType) => resourceTypes.some(to => connectionLabel(type, to.type))

/** How far a resource moves with Alt and an arrow key. */
const KEY_STEP = 24
const steps: Readonly<Record<string, readonly [x: number, y: number]>> = {
  ArrowLeft: [-KEY_STEP, 0],
  ArrowRight: [KEY_STEP, 0],
  ArrowUp: [0, -KEY_STEP],
  ArrowDown: [0, KEY_STEP],
}

export function ResourceNode({ data }: NodeProps<FlowResource>) {
  const { node, shown, sides, selected, editable, isSource, isDestination } = data
  const { id, name, type } = node
  const { act, trace, renderIcon } = useCanvasParts()
  const isShared = sides.source === sides.target

  const move = (event: KeyboardEvent) => {
    const step = event.altKey && editable ? steps[event.key] : undefined
    if (!step) return
    event.preventDefault()
    event.stopPropagation()
    act.moveResource(id, clampCoordinate(node.x + step[0]), clampCoordinate(node.y + step[1]))
  }
  return (
    <div
      className={`infra-node ${selected ? selectedBox : box}`}
      data-selected={selected ? '' : undefined}
      data-infrastructure-graph-node={id}
      onFocus={() => trace.focus(id)}
      onBlur={event => !event.currentTarget.contains(event.relatedTarget) && trace.focus(undefined)}
    >
      <Dot
        end="target"
        side={sides.target}
        share={isShared ? 0.35 : 0.5}
        editable={editable}
        hidden={!canBeReached(type)}
        isStop={isDestination}
        aria-label={`Connect to ${name}`}
        title="Drop a connection here"
        onClick={() => act.endConnection(id)}
      />
      <Button
        variant="ghost"
        align="start"
        className={`infra-node-main ${main}`}
        title={shown.tooltip}
        aria-label={['Inspect ' + shown.title, shown.secondary].filter(Boolean).join(' · ')}
        aria-pressed={selected}
        onClick={() => act.openResource(id)}
        onKeyDown={move}
      >
        <span {...stylex.props(styles.icon)}>{renderIcon(type)}</span>
        <span {...stylex.props(styles.words)}>
          <span {...stylex.props(typography.label, styles.line)}>{shown.title}</span>
          <span {...stylex.props(typography.caption, styles.line, styles.second)}>{secondLine(node, shown)}</span>
        </span>
      </Button>
      <Dot
        end="source"
        side={sides.source}
        share={isShared ? 0.65 : 0.5}
        editable={editable}
        hidden={!canReach(type)}
        isStop={editable}
        aria-label={`Connect from ${name}`}
        aria-pressed={isSource}
        title="Drag to connect, or press Enter to choose a destination"
        onClick={() => act.beginConnection(id)}
      />
    </div>
  )
}

type DotProps = Pick<ComponentProps<typeof ButtonRoot>, 'aria-label' | 'aria-pressed' | 'title' | 'onClick'> & {
  readonly end: 'source' | 'target'
  readonly side: Side
  /** How far down or along its side it stands. */
  readonly share: number
  readonly editable: boolean
  readonly hidden: boolean
  /** Tab reaches it. */
  readonly isStop: boolean
}

function Dot({ end, side, share, editable, hidden, isStop, ...rest }: DotProps) {
  const along = `${share * 100}%`
  const style: CSSProperties = side === 'left' || side === 'right' ? { top: along } : { left: along }
  return (
    <ButtonRoot
      {...rest}
      disabled={!editable || hidden}
      style={style}
      className={hidden ? hiddenDot : end === 'target' && isStop ? destinationDot : dot}
      render={<DotHandle end={end} isStop={isStop} position={positions[side]} isConnectable={editable && !hidden} />}
    />
  )
}

type HandleProps = Omit<ComponentProps<typeof Handle>, 'type'> & Pick<DotProps, 'end' | 'isStop'>

/** The button around it has a `type` and a `tabIndex` of its own. */
const DotHandle = ({ end, isStop, ...rest }: HandleProps) => <Handle {...rest} type={end} tabIndex={isStop ? 0 : -1} />

const positions: Readonly<Record<Side, Position>> = {
  left: Position.Left,
  right: Position.Right,
  top: Position.Top,
  bottom: Position.Bottom,
}

const DOT = 12

/** Where the dots lie, so that the page needn't be measured for it. */
export function handlesOf({ source, target }: HandleSides): NodeHandle[] {
  const isShared = source === target
  return [handleAt('target', target, isShared ? 0.35 : 0.5), handleAt('source', source, isShared ? 0.65 : 0.5)]
}

function handleAt(type: 'source' | 'target', side: Side, share: number): NodeHandle {
  const isAcross = side === 'left' || side === 'right'
  const x = isAcross ? (side === 'right' ? BOX_WIDTH : 0) : BOX_WIDTH * share
  const y = isAcross ? BOX_HEIGHT * share : side === 'bottom' ? BOX_HEIGHT : 0
  // The page's own dots have this id: without it, one that lies over its box isn't found.
  const id = null
  return { id, type, position: positions[side], x: x - DOT / 2, y: y - DOT / 2, width: DOT, height: DOT }
}

const styles = stylex.create({
  box: {
    borderRadius: cornerTokens.cornerLarge,
    boxSizing: 'border-box',
    height: '100%',
    position: 'relative',
    width: '100%',
  },
  selected: {
    borderColor: colorTokens.borderAccent,
    outlineColor: colorTokens.borderAccent,
    outlineStyle: 'solid',
    outlineWidth: 1,
  },
  main: {
    borderRadius: 'inherit',
    gap: spaceTokens.size3,
    height: '100%',
    paddingInline: spaceTokens.size4,
    width: '100%',
  },
  icon: { color: colorTokens.textMuted, display: 'flex', flexShrink: 0 },
  words: { display: 'grid', gap: spaceTokens.size0_5, minWidth: 0 },
  line: { overflow: 'hidden', textAlign: 'start', textOverflow: 'ellipsis', whiteSpace: 'nowrap' },
  second: { color: colorTokens.textMuted },
  dot: {
    '::after': { content: '""', inset: -8, position: 'absolute' },
    backgroundColor: {
      default: colorTokens.backgroundContent,
      ':is(:hover, [aria-pressed="true"], .valid)': colorTokens.backgroundAccent,
    },
    borderColor: {
      default: colorTokens.borderStrong,
      ':is(:hover, [aria-pressed="true"], .valid)': colorTokens.borderAccent,
    },
    borderRadius: '50%',
    borderStyle: 'solid',
    borderWidth: 1.5,
    boxSizing: 'border-box',
    height: DOT,
    zIndex: 1,
    opacity: { default: 1, ':is([aria-disabled="true"])': 0 },
    width: DOT,
  },
  destination: { borderColor: colorTokens.borderAccent, borderWidth: 3 },
  hidden: { visibility: 'hidden' },
})

const { className: box } = stylex.props(surfaceStyles.card, hairlines.around, styles.box)
const { className: selectedBox } = stylex.props(surfaceStyles.card, hairlines.around, styles.box, styles.selected)
const { className: main } = stylex.props(styles.main)
const { className: dot } = stylex.props(styles.dot, focusStyles.ring)
const { className: destinationDot } = stylex.props(styles.dot, styles.destination, focusStyles.ring)
const { className: hiddenDot } = stylex.props(styles.dot, styles.hidden)
