import * as stylex from '@stylexjs/stylex'
import type { ReactNode } from 'react'
import { Button, OutlineButton } from '#design/button/button.tsx'
import { IconButton } from '#design/button/icon-button.tsx'
import { MwPanelHeaderTitle, PanelHeader } from '#design/frame/panel-header.tsx'
import { MwShellHeader } from '#design/frame/shell-header.tsx'
import { Spinner } from '#design/indicators/spinner.tsx'
import { MwItemGroup } from '#design/items/item-list.tsx'
import { Item, MwItemActions } from '#design/items/item.tsx'
import { MwCenter, MwRow, MwStack } from '#design/layout/stacks.tsx'
import { EmptyState } from '#design/states/empty-state.tsx'
import { MwTabsList, MwTabsPanel, MwTabsTab, Tabs } from '#design/tabs/tabs.tsx'
import { dimensionTokens } from '#design/tokens/tokens.stylex.ts'
import type { AvatarMember } from '#src/people/avatars/avatar-member.ts'
import { MemberIdentity, MemberSectionHeading } from '#src/people/avatars/member-identity.tsx'
import { presenceLabels } from '#src/people/avatars/presence.ts'
import { PeopleCutNote } from '#src/people/picker/people-picker-field.tsx'

export type Friend = { readonly id: string; readonly member: AvatarMember }

type FriendsPaneProps = {
  /** Nothing while they are read. */
  readonly friends: readonly Friend[] | undefined
  /** There are more than these. */
  readonly areCut?: boolean
  /** At the start of the header. */
  readonly leading?: ReactNode
  readonly onMessage: (personId: string) => void
  readonly onMessageBot?: () => void
  readonly onInvite?: () => void
}

/** Whom the person can write to. */
export function FriendsPane({ friends, areCut, leading, onMessage, onMessageBot, onInvite }: FriendsPaneProps) {
  const nobody = <NoMessages onMessageBot={onMessageBot} onInvite={onInvite} />
  const isAlone = friends?.length === 0
  const list = (label: string, shown: readonly Friend[] | undefined, empty: ReactNode) => {
    if (!shown) {
      return (
        <MwCenter padding={6}>
          <Spinner />
        </MwCenter>
      )
    }
    if (shown.length === 0) return empty
    return (
      <MwStack gap={2} padding={4} {...stylex.props(styles.column)}>
        <MemberSectionHeading label={label} count={shown.length} />
        <MwItemGroup flush>
          {shown.map(friend => (
            <FriendRow key={friend.id} friend={friend} onMessage={onMessage} />
          ))}
        </MwItemGroup>
        {areCut && <PeopleCutNote />}
      </MwStack>
    )
  }
  return (
    <Tabs defaultValue="online" aria-label="Friends" flush {...stylex.props(styles.pane)}>
      <MwShellHeader placement="flow" data-slot="pane-header">
        <PanelHeader>
          {leading}
          <MwPanelHeaderTitle icon="members">Friends</MwPanelHeaderTitle>
          {friends && !isAlone && (
            <MwTabsList aria-label="Show friends" size="small" followHover>
              <MwTabsTab value="online">Online</MwTabsTab>
              <MwTabsTab value="all">All</MwTabsTab>
            </MwTabsList>
          )}
        </PanelHeader>
      </MwShellHeader>
      <MwTabsPanel value="online" className={panel}>
        {list(
          'Online',
          friends?.filter(({ member }) => member.online),
          isAlone ? (
            nobody
          ) : (
            <EmptyState
              icon="members"
              title="Nobody's online right now"
              description="People you share a server with show up here when they open harborloom."
            />
          ),
        )}
      </MwTabsPanel>
      <MwTabsPanel value="all" className={panel}>
        {list('All', friends, nobody)}
      </MwTabsPanel>
    </Tabs>
  )
}

type FriendRowProps = Pick<FriendsPaneProps, 'onMessage'> & { readonly friend: Friend }

const FriendRow = ({ friend: { id, member }, onMessage }: FriendRowProps) => (
  <Item size="small">
    <MemberIdentity member={member} note={member.online ? noteOf(member) : presenceLabels.offline} />
    <MwItemActions>
      <IconButton
        icon="message"
        variant="secondary"
        aria-label={`Message ${member.name}`}
        title="Message"
        onClick={() => onMessage(id)}
      />
    </MwItemActions>
  </Item>
)

const noteOf = ({ custom, status }: AvatarMember) =>
  custom ?? (status === 'idle' || status === 'dnd' ? presenceLabels[status] : presenceLabels.online)

function NoMessages({ onMessageBot, onInvite }: Pick<FriendsPaneProps, 'onMessageBot' | 'onInvite'>) {
  const canStart = onMessageBot !== undefined || onInvite !== undefined
  return (
    <EmptyState
      icon="message"
      title="No messages yet"
      description={
        canStart
          ? 'Start with a bot, or invite a friend to a server so you can message here.'
          : 'Join or create a server, and everyone in it shows up here to message.'
      }
      action={
        canStart && (
          <MwRow justify="center">
            {onMessageBot && <Button onClick={onMessageBot}>Message a bot</Button>}
            {onInvite && <OutlineButton onClick={onInvite}>Invite a friend</OutlineButton>}
          </MwRow>
        )
      }
    />
  )
}

const styles = stylex.create({
  pane: { display: 'flex', flexBasis: 0, flexDirection: 'column', flexGrow: 1, minHeight: 0 },
  panel: { flexBasis: 0, flexGrow: 1, minHeight: 0, overflowY: 'auto' },
  column: { maxWidth: dimensionTokens.widthContentNarrow },
})
const { className: panel } = stylex.props(styles.panel)
