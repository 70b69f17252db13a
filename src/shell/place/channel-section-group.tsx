import * as stylex from '@stylexjs/stylex'
import type { PointerEvent, ReactNode, RefCallback } from 'react'
import { Button } from '#design/button/button.tsx'
import { IconButton } from '#design/button/icon-button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwSidebarMenuItem } from '#design/sidebar/sidebar-menu-item.tsx'
import { MwSidebarMenu, MwSidebarMenuButton, MwSidebarMenuNote } from '#design/sidebar/sidebar-menu.tsx'
import { MwSidebarGroup } from '#design/sidebar/sidebar.tsx'
import { motionTokens } from '#design/tokens/tokens.stylex.ts'
import { MoveItems } from '../place-menus/late-menus.ts'
import { useSteady } from '#src/lib/use-steady.ts'
import { ChannelItem } from './channel-item.tsx'
import type { ChannelListProps } from './channel-list.tsx'
import { moveByOne } from './channel-order.ts'
import type { ChannelRow } from './channel-row.ts'
import { type ChannelSection, foldKeyOf } from './channel-sections.ts'
import { RowContextMenu } from './row-context-menu.tsx'
import { useDragOrder } from './use-drag-order.ts'

/** How the channels of one section are put into another order, and a category among the others. */
export type ReorderSection = {
  readonly arrange: (ids: readonly string[] | undefined) => void
  readonly commit: (ids?: readonly string[]) => void
  readonly ref?: RefCallback<HTMLElement>
  readonly startDrag?: (event: PointerEvent) => void
  /** What moves the category up or down; nothing at the end. */
  readonly moveBy?: (step: 1 | -1) => (() => void) | undefined
}

type GroupProps = Pick<
  ChannelListProps,
  'activeId' | 'onSelect' | 'onPreload' | 'onFold' | 'onCreateProject' | 'onCreateChannel'
> & {
  readonly section: ChannelSection<ChannelRow>
  readonly position: number
  readonly isFolded: boolean
  readonly reorder?: ReorderSection
}

export function ChannelSectionGroup({ section, position, isFolded, reorder, ...list }: GroupProps) {
  const { label, items } = section
  const foldKey = foldKeyOf(section)
  // Categories in other scripts would share an id.
  const region = `channels-${foldKey.replace(/[^\w-]/g, '-')}${foldKey.startsWith('#') ? '' : `-${position}`}`
  const creation = creationOf(section, list)
  // A closed section still shows where the person is, and where people talk.
  const shown = isFolded ? items.filter(({ id, inVoice }) => id === list.activeId || Boolean(inVoice)) : items

  const ids = items.map(({ id }) => id)
  const drag = useDragOrder({
    ids,
    onArrange: next => reorder?.arrange(next),
    onEnd: isDropped => (isDropped ? reorder?.commit() : reorder?.arrange(undefined)),
  })
  const handlers = useSteady({
    onSelect: list.onSelect,
    onPreload: (id: string) => list.onPreload?.(id),
    refOf: (id: string) => drag.refOf(id),
    startDrag: (id: string, event: PointerEvent) => drag.startDrag(id, event),
    moveBy: (id: string, step: 1 | -1) => {
      const next = moveByOne(ids, id, step)
      return next && (() => reorder?.commit(next))
    },
  })

  return (
    <MwSidebarGroup ref={reorder?.ref}>
      <RowContextMenu label={label} menu={reorder?.moveBy && <MoveItems moveBy={reorder.moveBy} />}>
        <div {...stylex.props(styles.header)} onPointerDown={reorder?.startDrag}>
          <Button
            variant="ghost"
            size="extra-small"
            tone="muted"
            align="start"
            aria-expanded={!isFolded}
            aria-controls={region}
            onClick={() => list.onFold?.(foldKey, !isFolded)}
          >
            <MwIcon name="chevron" size="small" className={isFolded ? chevron : openChevron} />
            {label}
          </Button>
          {creation && (
            <IconButton
              icon="plus"
              iconSize="small"
              size="icon-extra-small"
              tone="muted"
              aria-label={creation.label}
              title={creation.label}
              onClick={creation.run}
            />
          )}
        </div>
      </RowContextMenu>
      <MwSidebarMenu id={region}>
        {shown.map(channel => (
          <ChannelItem
            key={channel.id}
            channel={channel}
            isActive={channel.id === list.activeId}
            canMove={reorder !== undefined}
            section={handlers}
          />
        ))}
        {items.length === 0 && !isFolded && <NothingYet section={section} creation={creation} />}
      </MwSidebarMenu>
    </MwSidebarGroup>
  )
}

type Creation = { readonly label: string; readonly run: () => void }

function creationOf(
  { key }: ChannelSection<ChannelRow>,
  { onCreateProject, onCreateChannel }: Pick<GroupProps, 'onCreateProject' | 'onCreateChannel'>,
): Creation | undefined {
  if (key === 'project') return onCreateProject && { label: 'New project', run: onCreateProject }
  if (key !== 'text' && key !== 'voice') return undefined
  return onCreateChannel && { label: `New ${key} channel`, run: () => onCreateChannel(key) }
}

const kinds = { project: 'project', text: 'text channel', voice: 'voice channel' } as const

function NothingYet({
  section: { key },
  creation,
}: {
  readonly section: ChannelSection<ChannelRow>
  readonly creation: Creation | undefined
}): ReactNode {
  if (key !== 'project' && key !== 'text' && key !== 'voice') return null
  if (!creation) return <MwSidebarMenuNote>{`No ${kinds[key]}s yet.`}</MwSidebarMenuNote>
  return (
    <MwSidebarMenuItem>
      <MwSidebarMenuButton onClick={creation.run}>
        <MwIcon name="plus" /> {`Start a ${kinds[key]}`}
      </MwSidebarMenuButton>
    </MwSidebarMenuItem>
  )
}

const styles = stylex.create({
  header: { alignItems: 'center', display: 'flex', justifyContent: 'space-between', minWidth: 0 },
  chevron: {
    rotate: { default: 'none', ':is(:dir(rtl))': '180deg' },
    transitionDuration: motionTokens.durationFast,
    transitionProperty: 'rotate',
  },
  open: { rotate: '90deg' },
})
const { className: chevron } = stylex.props(styles.chevron)
const { className: openChevron } = stylex.props(styles.chevron, styles.open)
