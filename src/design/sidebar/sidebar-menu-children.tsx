import * as stylex from '@stylexjs/stylex'
import { type ComponentProps, useCallback, useId, useRef } from 'react'
import { isRtl } from '#kit/core/input/page.ts'
import { childrenLineStyles, type ParentParts, useChildrenLine } from '../items/children-line.ts'
import { joinClassNames } from '../styles/class-names.ts'
import { spaceTokens } from '../tokens/tokens.stylex.ts'

/** A menu below an item, which hangs from it by a line. */
export function MwSidebarMenuChildren({ className, style, children, ...rest }: ComponentProps<'div'>) {
  const group = useRef<HTMLDivElement>(null)
  const ownId = useId()
  const takeName = useCallback(
    (parent: Element) => {
      parent.id ||= ownId
      group.current?.setAttribute('aria-labelledby', parent.id)
    },
    [ownId],
  )
  const line = useChildrenLine(group, partsOfRow, takeName, rowOfItem)
  const { box, rule } = childrenLineStyles(line, spaceTokens.size2)
  return (
    <div
      ref={group}
      role="group"
      data-slot="sidebar-menu-children"
      {...rest}
      className={joinClassNames(joinClassNames(box.className, hiddenWhenCollapsed), className)}
      style={{ ...box.style, ...style }}
    >
      <span aria-hidden="true" {...rule} />
      {children}
    </div>
  )
}

/** The item's own link or button. */
const rowOfItem = (children: HTMLElement): Element | null =>
  children.closest('li')?.querySelector(':scope > a, :scope > button:not([data-slot])') ?? null

function partsOfRow(row: Element): ParentParts | null {
  const media = Array.from(row.children).find(isMedia)?.getBoundingClientRect()
  const text = textBox(row)
  if (!text) return null
  const { left, top, height } = row.getBoundingClientRect()
  return { media: media ?? new DOMRect(left, top, 0, height), textStart: isRtl(row) ? text.right : text.left }
}

const isMedia = (element: Element) => element instanceof SVGElement || element.hasAttribute('data-slot')

function textBox(row: Element): DOMRect | undefined {
  const text = Array.from(row.childNodes).find(node => node instanceof Text && node.data.trim() !== '')
  if (!text)
    return Array.from(row.children)
      .find(child => !isMedia(child))
      ?.getBoundingClientRect()
  const range = document.createRange()
  range.selectNodeContents(text)
  return range.getBoundingClientRect()
}

const styles = stylex.create({ group: { display: { default: null, ':is([data-collapsed] *)': 'none' } } })
const { className: hiddenWhenCollapsed } = stylex.props(styles.group)
