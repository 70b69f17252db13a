import { MwIcon } from '#design/icons/icon.tsx'
import { UnreadDot } from '#design/indicators/unread-dot.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { MwSidebarMenuItem } from '#design/sidebar/sidebar-menu-item.tsx'
import { MwSidebarMenu } from '#design/sidebar/sidebar-menu.tsx'
import type { ChannelRow } from './channel-row.ts'
import { ChannelSectionGroup, type ReorderSection } from './channel-section-group.tsx'
import { channelSections, foldKeyOf, isListed, sectionOf, type ChannelSection } from './channel-sections.ts'
import { moveByOne, reorderCategories, reorderWithin } from './channel-order.ts'
import { PlaceRow } from './place-row.tsx'
import { type OnReorder, useChannelOrder } from './use-channel-order.ts'
import { useDragOrder } from './use-drag-order.ts'
import { findRowByTyping } from './find-row-by-typing.ts'

export type ChannelListProps = {
  readonly channels: readonly ChannelRow[]
  readonly activeId?: string
  readonly onSelect: (id: string) => void
  readonly onPreload?: (id: string) => void
  /** The fold keys of closed sections. */
  readonly folded?: readonly string[]
  readonly onFold?: (foldKey: string, isFolded: boolean) => void
  readonly onReorder?: OnReorder
  readonly onCreateProject?: () => void
  readonly onCreateChannel?: (type: 'text' | 'voice') => void
  /** Also shows sections that hold nothing yet. */
  readonly sections?: boolean
  /** The server's board, on top of the list. */
  readonly cards?: { readonly href?: string; readonly unread?: boolean }
}

/** A server's channels. */
export function ChannelList(props: ChannelListProps) {
  const { activeId, onSelect, onPreload, folded = [], onReorder, cards } = props
  const order = useChannelOrder(props.channels, onReorder)
  const sections = channelSections(order.channels)
  const shown = sections.filter(section => section.items.length > 0 || isOffered(section, props))
  const categories = sections.flatMap(({ category }) => category ?? [])
  const categoryDrag = useDragOrder({
    ids: categories,
    onArrange: names => order.arrange(reorderCategories(sections, names)),
    onEnd: isDropped => void (isDropped ? order.commit() : order.arrange(undefined)),
  })

  const reorderOf = (section: ChannelSection<ChannelRow>): ReorderSection => ({
    arrange: ids => order.arrange(ids && reorderWithin(order.order, ids)),
    commit: ids => void order.commit(ids && reorderWithin(order.order, ids)),
    ...(section.category !== undefined && {
      ref: categoryDrag.refOf(section.category),
      startDrag: event => categoryDrag.startDrag(section.category ?? '', event),
      moveBy: step => {
        const names = moveByOne(categories, section.category ?? '', step)
        return names && (() => void order.commit(reorderCategories(sections, names)))
      },
    }),
  })

  return (
    <MwStack gap={4} onKeyDown={findRowByTyping}>
      {cards && (
        <MwSidebarMenu>
          <MwSidebarMenuItem>
            <PlaceRow
              href={cards.href}
              isActive={activeId === 'cards'}
              unread={cards.unread}
              onSelect={() => onSelect('cards')}
              onPreload={() => onPreload?.('cards')}
            >
              <MwIcon name="grid" /> Cards
              {cards.unread && activeId !== 'cards' && <UnreadDot placement="edge" />}
            </PlaceRow>
          </MwSidebarMenuItem>
        </MwSidebarMenu>
      )}
      {shown.map((section, index) => (
        <ChannelSectionGroup
          key={section.key}
          {...props}
          section={section}
          position={index}
          isFolded={folded.includes(foldKeyOf(section))}
          reorder={onReorder && reorderOf(section)}
        />
      ))}
    </MwStack>
  )
}

/** An empty section shows only where no channel of its kind is listed anywhere. */
const isOffered = ({ key, category }: ChannelSection<ChannelRow>, { sections = false, channels }: ChannelListProps) =>
  sections && category === undefined && !channels.some(channel => isListed(channel) && sectionOf(channel) === key)
