import * as stylex from '@stylexjs/stylex'
import type { ReactNode } from 'react'
import { OutlineButton } from '#design/button/button.tsx'
import { IconButton } from '#design/button/icon-button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { UnreadDot } from '#design/indicators/unread-dot.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { MwSidebarMenuItem } from '#design/sidebar/sidebar-menu-item.tsx'
import {
  MwSidebarMenu,
  MwSidebarMenuDescription,
  MwSidebarMenuNote,
  MwSidebarMenuText,
} from '#design/sidebar/sidebar-menu.tsx'
import { MwSidebarGroup, MwSidebarGroupLabel } from '#design/sidebar/sidebar.tsx'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { KeyboardKey } from '#design/type/keyboard-key.tsx'
import type { AvatarMember } from '#src/people/avatars/avatar-member.ts'
import { MemberAvatar } from '#src/people/avatars/member-avatar.tsx'
import { MarkIcon } from '#src/places/marks/mark-icon.tsx'
import type { PlaceMark } from '#src/places/marks/place-mark.ts'
import { PlaceRow } from '../place/place-row.tsx'
import { RowContextMenu } from '../place/row-context-menu.tsx'

/** A direct chat as the sidebar lists it. */
export type DirectMessageRow = {
  readonly id: string
  readonly href?: string
  readonly member: AvatarMember
  readonly mark?: PlaceMark
  readonly unread: boolean
  readonly muted: boolean
  /** The items of its context menu. */
  readonly menu?: ReactNode
}
export type BotRow = {
  readonly id: string
  readonly member: AvatarMember
  /** Under the name. */
  readonly where: string
}

type DirectMessageListProps = {
  readonly dms: readonly DirectMessageRow[]
  readonly bots?: readonly BotRow[]
  readonly activeId?: string
  /** The keys that find a chat. */
  readonly findKeys: string
  readonly onSelect: (chatId: string) => void
  readonly onPreload: (chatId: string) => void
  readonly onBot: (botId: string) => void
  readonly onNew: () => void
  readonly onFind: () => void
  readonly onFriends?: () => void
  readonly friendsHref?: string
  readonly friendsLabel?: string
}

/** The direct chats, and the person's own bots. */
export function DirectMessageList(props: DirectMessageListProps) {
  const { dms, bots = [], activeId, findKeys, onBot, onNew, onFind, onFriends } = props
  return (
    <MwStack gap={4}>
      <MwSidebarMenu>
        <MwSidebarMenuItem>
          <OutlineButton align="start" {...stylex.props(styles.find)} onClick={onFind}>
            <MwIcon name="search" />
            <span className={nameLine}>Find a chat</span>
            <KeyboardKey variant="plain">{findKeys}</KeyboardKey>
          </OutlineButton>
        </MwSidebarMenuItem>
        {onFriends && (
          <MwSidebarMenuItem>
            <PlaceRow href={props.friendsHref} isActive={activeId === undefined} onSelect={onFriends}>
              <MwIcon name="members" />
              {props.friendsLabel ?? 'Friends'}
            </PlaceRow>
          </MwSidebarMenuItem>
        )}
      </MwSidebarMenu>
      <MwSidebarGroup>
        <div {...stylex.props(styles.header)}>
          <MwSidebarGroupLabel>Direct messages</MwSidebarGroupLabel>
          <IconButton
            icon="plus"
            iconSize="small"
            size="icon-extra-small"
            tone="muted"
            aria-label="New chat"
            title="New chat"
            onClick={onNew}
          />
        </div>
        <MwSidebarMenu aria-label="Direct messages">
          {dms.map(chat => (
            <ChatRow
              key={chat.id}
              chat={chat}
              isActive={chat.id === activeId}
              onSelect={props.onSelect}
              onPreload={props.onPreload}
            />
          ))}
          {dms.length === 0 && bots.length === 0 && (
            <MwSidebarMenuNote>Nothing here yet. Bots and people you message show up here.</MwSidebarMenuNote>
          )}
        </MwSidebarMenu>
      </MwSidebarGroup>
      {bots.length > 0 && (
        <MwSidebarGroup>
          <MwSidebarGroupLabel>Your bots</MwSidebarGroupLabel>
          <MwSidebarMenu aria-label="Your bots">
            {bots.map(({ id, member, where }) => (
              <MwSidebarMenuItem key={id}>
                <PlaceRow onSelect={() => onBot(id)}>
                  <MemberAvatar member={member} size="small" />
                  <MwSidebarMenuText>
                    <span className={nameLine}>{member.name}</span>
                    <MwSidebarMenuDescription className={nameLine}>{where}</MwSidebarMenuDescription>
                  </MwSidebarMenuText>
                </PlaceRow>
              </MwSidebarMenuItem>
            ))}
          </MwSidebarMenu>
        </MwSidebarGroup>
      )}
    </MwStack>
  )
}

type ChatRowProps = Pick<DirectMessageListProps, 'onSelect' | 'onPreload'> & {
  readonly chat: DirectMessageRow
  readonly isActive: boolean
}

function ChatRow({
  chat: { id, href, member, mark, unread, muted, menu },
  isActive,
  onSelect,
  onPreload,
}: ChatRowProps) {
  return (
    <RowContextMenu label={member.name} menu={menu}>
      <MwSidebarMenuItem>
        <PlaceRow
          href={href}
          isActive={isActive}
          unread={unread}
          muted={muted}
          data-muted-dm={muted && !isActive ? '' : undefined}
          onSelect={() => onSelect(id)}
          onPreload={() => onPreload(id)}
        >
          {mark ? <MarkIcon mark={mark} fallback="members" /> : <MemberAvatar member={member} size="small" />}
          <span className={nameLine}>{member.name}</span>
          {unread && !isActive && <UnreadDot placement="edge" />}
        </PlaceRow>
      </MwSidebarMenuItem>
    </RowContextMenu>
  )
}

const styles = stylex.create({
  header: { alignItems: 'center', display: 'flex', justifyContent: 'space-between', minWidth: 0 },
  find: { marginBlockEnd: spaceTokens.size1, width: '100%' },
  name: { flexGrow: 1, minWidth: 0, overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' },
})
const { className: nameLine } = stylex.props(styles.name)
