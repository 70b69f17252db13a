import * as stylex from '@stylexjs/stylex'
import { type RefObject, useLayoutEffect, useState } from 'react'
import { isRtl } from '#kit/core/input/page.ts'
import { colorTokens, spaceTokens, strokeTokens } from '../tokens/tokens.stylex.ts'

/** Pixels from where the parent begins: to the line below its picture, and to where its text begins. */
export type ChildrenLine = { readonly rail: number; readonly indent: number }

/** Where a parent shows its picture, and where on the screen its text begins. */
export type ParentParts = { readonly media: DOMRect; readonly textStart: number }

const previousSibling = (children: HTMLElement): Element | null => children.previousElementSibling

/** Measures the element that children hang from, before it is painted and whenever its size changes. */
export function useChildrenLine(
  ref: RefObject<HTMLElement | null>,
  measure: (anchor: Element) => ParentParts | null,
  /** Gets that element, once. */
  onAnchor?: (anchor: Element) => void,
  findAnchor = previousSibling,
): ChildrenLine | null {
  const [line, setLine] = useState<ChildrenLine | null>(null)
  useLayoutEffect(() => {
    const anchor = ref.current && findAnchor(ref.current)
    if (!anchor) return undefined
    const update = () => {
      const next = lineBelow(anchor, measure(anchor))
      setLine(known => (known?.rail === next?.rail && known?.indent === next?.indent ? known : next))
    }
    onAnchor?.(anchor)
    update()
    const observer = new ResizeObserver(update)
    observer.observe(anchor)
    return () => observer.disconnect()
  }, [ref, measure, onAnchor, findAnchor])
  return line
}

function lineBelow(anchor: Element, parts: ParentParts | null): ChildrenLine | null {
  if (!parts) return null
  const { media, textStart } = parts
  const { left, right } = anchor.getBoundingClientRect()
  const isMirrored = isRtl(anchor)
  const distanceTo = (x: number) => Math.round((isMirrored ? right - x : x - left) * 100) / 100
  return { rail: distanceTo(media.left + media.width / 2), indent: distanceTo(textStart) }
}

/**
 * What the element that holds the children is given, and the element that draws the line. The offset is what the children
 * themselves keep at their start.
 */
export const childrenLineStyles = (line: ChildrenLine | null, offset: string) => ({
  box: stylex.props(styles.box, line && styles.indented(`calc(${line.indent}px - ${offset})`)),
  rule: stylex.props(styles.rule, line && styles.below(line.rail)),
})

const styles = stylex.create({
  box: {
    display: 'grid',
    gap: spaceTokens.size0_5,
    listStyle: 'none',
    margin: 0,
    minWidth: 0,
    padding: 0,
    paddingInlineStart: spaceTokens.size4,
    position: 'relative',
  },
  indented: (indent: string) => ({ paddingInlineStart: indent }),
  rule: {
    borderInlineStartColor: colorTokens.textMuted,
    borderInlineStartStyle: 'solid',
    borderInlineStartWidth: strokeTokens.widthHairline,
    insetBlock: 0,
    insetInlineStart: 0,
    pointerEvents: 'none',
    position: 'absolute',
  },
  below: (rail: number) => ({ insetInlineStart: rail }),
})
