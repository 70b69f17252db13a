import { memo, type PointerEvent, type RefCallback } from 'react'
import { MwSidebarMenuItem } from '#design/sidebar/sidebar-menu-item.tsx'
import { MoveItems } from '../place-menus/late-menus.ts'
import { ChannelListRow } from './channel-list-row.tsx'
import type { ChannelRow } from './channel-row.ts'
import { RowContextMenu } from './row-context-menu.tsx'

/** What a section does with its rows. They are the same functions at every render. */
type SectionHandlers = {
  readonly onSelect: (id: string) => void
  readonly onPreload: (id: string) => void
  readonly refOf: (id: string) => RefCallback<HTMLElement>
  readonly startDrag: (id: string, event: PointerEvent) => void
  /** What moves the channel by one place; nothing at the end. */
  readonly moveBy: (id: string, step: 1 | -1) => (() => void) | undefined
}

type ChannelItemProps = {
  readonly channel: ChannelRow
  readonly isActive: boolean
  readonly canMove: boolean
  readonly section: SectionHandlers
}

/** A channel in its section. A server may have hundreds: only those that have changed are drawn again. */
export const ChannelItem = memo(function ChannelItem({ channel, isActive, canMove, section }: ChannelItemProps) {
  const { id, menu } = channel
  const { onSelect, onPreload, refOf, startDrag, moveBy } = section
  const items = canMove ? (
    <>
      {menu}
      <MoveItems moveBy={step => moveBy(id, step)} separated={Boolean(menu)} />
    </>
  ) : (
    menu
  )
  return (
    <RowContextMenu label={channel.name} menu={items}>
      <MwSidebarMenuItem
        ref={refOf(id)}
        // Its menu is called after it, and who follows the person may not see it.
        data-follow-ignore={channel.private ? '' : undefined}
        onPointerDown={canMove ? event => startDrag(id, event) : undefined}
      >
        <ChannelListRow channel={channel} isActive={isActive} onSelect={onSelect} onPreload={onPreload} />
      </MwSidebarMenuItem>
    </RowContextMenu>
  )
})
