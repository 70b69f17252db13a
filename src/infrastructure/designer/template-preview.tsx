import * as stylex from '@stylexjs/stylex'
import { useId, useLayoutEffect, useRef, useState } from 'react'
import { MwIcon } from '#design/icons/icon.tsx'
import { hairlines } from '#design/styles/hairlines.ts'
import { colorTokens, cornerTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { Caption, Text } from '#design/type/text.tsx'
import { visuallyHidden } from '#design/type/text-styles.ts'
import type { AppTemplate } from '../design/app-templates.ts'
import { resourceTypeInfo } from '../design/resource-types.ts'
import { templateTypeIcon } from './catalog-entries.ts'
import { BOX_HEIGHT, templateLayout } from './template-layout.ts'

const UNMEASURED_WIDTH = 440

/** Draws what a template would add. */
export function TemplatePreview({ template }: { readonly template: AppTemplate }) {
  const { title, nodes, edges } = template
  const drawing = useRef<HTMLDivElement>(null)
  const [width, setWidth] = useState(UNMEASURED_WIDTH)
  const arrow = useId()
  useLayoutEffect(() => {
    const observer = new ResizeObserver(([entry]) => entry && setWidth(entry.contentRect.width || UNMEASURED_WIDTH))
    if (drawing.current) observer.observe(drawing.current)
    return () => observer.disconnect()
  }, [])

  const { height, boxes, lines } = templateLayout(template, width)
  const byId = new Map(nodes.map(node => [node.id, node]))
  return (
    <figure aria-label={`${title} architecture`} {...stylex.props(styles.figure)}>
      <div ref={drawing} aria-hidden="true" style={{ height }} {...stylex.props(styles.drawing)}>
        <svg width={width} height={height} {...stylex.props(styles.lines)}>
          <marker id={arrow} markerWidth="6" markerHeight="6" refX="5" refY="3" orient="auto">
            <path d="M0,0L6,3L0,6Z" fill="currentColor" />
          </marker>
          {lines.map(line => (
            <path key={line} d={line} fill="none" stroke="currentColor" markerEnd={`url(#${arrow})`} />
          ))}
        </svg>
        {boxes.map(({ id, x, y, width: boxWidth }) => {
          const node = byId.get(id)
          if (!node) return null
          return (
            <div
              key={id}
              style={{ height: BOX_HEIGHT, left: x, top: y, width: boxWidth }}
              {...stylex.props(hairlines.around, styles.box)}
            >
              <MwIcon name={templateTypeIcon(node.type)} size="small" />
              <Text variant="label" className={line}>
                {node.name}
              </Text>
              <Caption className={line}>{resourceTypeInfo(node.type).label}</Caption>
            </div>
          )
        })}
      </div>
      <ul {...stylex.props(visuallyHidden)}>
        {edges.map(({ from, to, label }) => (
          <li key={`${from} ${to}`}>{`${byId.get(from)?.name} ${label} ${byId.get(to)?.name}`}</li>
        ))}
      </ul>
    </figure>
  )
}

const styles = stylex.create({
  figure: { margin: 0, position: 'relative' },
  drawing: { position: 'relative' },
  lines: { color: colorTokens.borderStrong, inset: 0, position: 'absolute' },
  box: {
    alignContent: 'center',
    backgroundColor: colorTokens.backgroundContent,
    borderRadius: cornerTokens.cornerMedium,
    boxSizing: 'border-box',
    display: 'grid',
    gap: spaceTokens.size0_5,
    justifyItems: 'center',
    padding: spaceTokens.size2,
    position: 'absolute',
    textAlign: 'center',
  },
  line: { maxWidth: '100%', overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' },
})

const { className: line } = stylex.props(styles.line)
