import * as stylex from '@stylexjs/stylex'
import { type ComponentProps, useCallback, useContext, useId, useRef } from 'react'
import { joinClassNames } from '../styles/class-names.ts'
import { spaceTokens, strokeTokens } from '../tokens/tokens.stylex.ts'
import { typography } from '../type/typography.ts'
import { childrenLineStyles, type ParentParts, useChildrenLine } from './children-line.ts'
import { ItemListContext } from './item-context.ts'
import { lists, rows } from './item-styles.ts'
import { isRtl } from '#kit/core/input/page.ts'

type GroupProps = ComponentProps<'div'> & {
  readonly variant?: 'default' | 'bordered'
  /** The text of its rows begins where the text around it does. */
  readonly flush?: boolean
}

/** A list of items. */
export function MwItemGroup({ variant = 'default', flush = false, className, ...rest }: GroupProps) {
  const isBordered = variant === 'bordered'
  const { className: own } = stylex.props(lists.list, isBordered ? lists.bordered : [lists.plain, flush && lists.flush])
  return (
    <ItemListContext value={isBordered ? 'bordered' : 'plain'}>
      <div role="list" {...rest} className={joinClassNames(own, className)} />
    </ItemListContext>
  )
}

type LabelProps = ComponentProps<'div'> & { readonly count?: number; readonly flush?: boolean }

/** What stands above a group of items. */
export function MwItemGroupLabel({ count, flush = false, className, children, ...rest }: LabelProps) {
  const { className: own } = stylex.props(typography.compactLabel, lists.label, flush && rows.flush)
  return (
    <div {...rest} className={joinClassNames(own, className)}>
      {children}
      {count !== undefined && <span className={counted}>{count}</span>}
    </div>
  )
}

/** Items that hang from the one before them, by a line below its picture. */
export function MwItemChildren({ className, style, children, ...rest }: ComponentProps<'div'>) {
  const isInList = useContext(ItemListContext) !== undefined
  const outer = useRef<HTMLDivElement>(null)
  const box = useRef<HTMLDivElement>(null)
  const ownId = useId()
  const takeName = useCallback(
    (parent: Element) => {
      const title = parent.querySelector('[data-slot="item-title"]')
      if (!title) return
      title.id ||= ownId
      box.current?.setAttribute('aria-labelledby', title.id)
    },
    [ownId],
  )
  const line = useChildrenLine(outer, partsOfItem, takeName)
  const { box: shown, rule } = childrenLineStyles(line, ITEM_INSET)
  return (
    <div ref={outer} role={isInList ? 'listitem' : undefined} {...stylex.props(lists.nested)}>
      <div
        ref={box}
        role={isInList ? 'list' : 'group'}
        data-slot="item-children"
        {...rest}
        className={joinClassNames(shown.className, className)}
        style={{ ...shown.style, ...style }}
      >
        <span aria-hidden="true" {...rule} />
        <ItemListContext value="plain">{children}</ItemListContext>
      </div>
    </div>
  )
}

/** What an item keeps before its picture. */
const ITEM_INSET = `(${spaceTokens.size2} + ${strokeTokens.widthHairline})`

function partsOfItem(item: Element): ParentParts | null {
  const media = item.querySelector('[data-slot="item-media"]')?.getBoundingClientRect()
  const content = item.querySelector('[data-slot="item-content"]')?.getBoundingClientRect()
  return media && content ? { media, textStart: isRtl(item) ? content.right : content.left } : null
}

const { className: counted } = stylex.props(typography.navigation, lists.count)
