import { type ReactNode, memo, useMemo } from 'react'
import { QuietButton } from '#design/button/button.tsx'
import { SmallBadge } from '#design/indicators/badge.tsx'
import { Item, MwItemActions, MwItemContent, MwItemDescription, MwItemTitle } from '#design/items/item.tsx'
import { MwItemGroup } from '#design/items/item-list.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { MwMenuItem, MwMenuSeparator } from '#design/menus/menu.tsx'
import { useNow } from '#src/backend/backend.ts'
import { useSteady } from '#src/lib/use-steady.ts'
import type { AvatarMember } from '#src/people/avatars/avatar-member.ts'
import { MemberIdentity, MemberSectionHeading } from '#src/people/avatars/member-identity.tsx'
import type { ChatNativeMember } from '#src/places/directory/chat-member.ts'
import { rankAmong } from '#src/places/servers/member-rank.ts'
import { MemberMenu, type MemberMenuProps, MoreMenu } from './member-menu.tsx'
import { memberRights, type Viewer } from './member-rights.ts'

export type MemberListRow = Pick<ChatNativeMember, 'id' | 'role' | 'roles' | 'timeout'> & {
  readonly member: AvatarMember
  readonly guest: boolean
}

export type BotRow = {
  readonly id: string
  readonly member: AvatarMember
  readonly job: string
  readonly paused: boolean
  /** The viewer made it. */
  readonly canManage: boolean
}

type BanRow = { readonly id: string; readonly name: string; readonly reason?: string }

export type MemberListWays = {
  /** Shows what a person or a bot may do. */
  readonly onOpen?: (id: string) => void
  readonly onMessage: (id: string) => void
  readonly onRole: (id: string, role: 'admin' | 'moderator', on: boolean) => void
  /** 0 minutes lift it. */
  readonly onTimeout: (id: string, minutes: number) => void
  readonly onRemove: (row: MemberListRow) => void
  readonly onBan: (row: MemberListRow) => void
  readonly onReport?: (row: MemberListRow) => void
  readonly onResetCode?: (row: MemberListRow) => void
  readonly onUnban: (id: string) => unknown
  readonly onPauseBot: (id: string, paused: boolean) => void
  readonly onRemoveBot: (row: BotRow) => void
}

type ServerMemberListProps = MemberListWays & {
  readonly meId: string
  /** The viewer owns the server. */
  readonly owner: boolean
  readonly can: Viewer['can']
  readonly members: readonly MemberListRow[]
  readonly bots: readonly BotRow[]
  readonly bans?: readonly BanRow[]
}

const CLOCK_MS = 30_000

/** Who is in a server, and who may not come back. */
export function ServerMemberList(props: ServerMemberListProps) {
  const { meId, owner, can, members, bots, bans = [], ...ways } = props
  const now = useNow(CLOCK_MS)
  const on = useSteady(ways)
  const offers = { opens: Boolean(ways.onOpen), resets: Boolean(ways.onResetCode), reports: Boolean(ways.onReport) }
  const rank = rankAmong(members, meId)
  const viewer = useMemo(() => ({ id: meId, owner, rank, can }), [meId, owner, rank, can])
  const seesAccess = offers.opens && can('can_manage_roles')
  return (
    <MwStack gap={4}>
      <MwItemGroup aria-label="Members">
        {members.map(row => (
          <MemberItem
            key={row.id}
            row={row}
            viewer={viewer}
            isTimedOut={(row.timeout ?? 0) > now}
            on={on}
            {...offers}
          />
        ))}
      </MwItemGroup>
      {bots.length > 0 && (
        <Section label="Bots" count={bots.length}>
          {bots.map(row => (
            <BotItem key={row.id} row={row} seesAccess={seesAccess} on={on} />
          ))}
        </Section>
      )}
      {bans.length > 0 && (
        <Section label="Banned" count={bans.length}>
          {bans.map(({ id, name, reason }) => (
            <Item key={id} flush>
              <MwItemContent>
                <MwItemTitle>{name}</MwItemTitle>
                {reason && <MwItemDescription wrap>{reason}</MwItemDescription>}
              </MwItemContent>
              <MwItemActions>
                <QuietButton aria-label={`Unban ${name}`} onClick={() => on.onUnban(id)}>
                  Unban
                </QuietButton>
              </MwItemActions>
            </Item>
          ))}
        </Section>
      )}
    </MwStack>
  )
}

type SectionProps = { readonly label: string; readonly count: number; readonly children: ReactNode }

const Section = ({ label, count, children }: SectionProps) => (
  <MwStack gap={1}>
    <MemberSectionHeading label={label} count={count} />
    <MwItemGroup aria-label={label}>{children}</MwItemGroup>
  </MwStack>
)

type MemberItemProps = Pick<MemberMenuProps, 'row' | 'isTimedOut' | 'resets' | 'reports' | 'on'> & {
  readonly viewer: Viewer
  readonly opens: boolean
}

/** There may be thousands of them. */
const MemberItem = memo(function MemberItem({ row, viewer, isTimedOut, opens, resets, reports, on }: MemberItemProps) {
  const { id, member } = row
  const isSelf = id === viewer.id
  const rights = memberRights(viewer, row)
  return (
    <Item flush data-follow-ignore="">
      <MemberIdentity member={member} badges={<Badges row={row} isTimedOut={isTimedOut} />} />
      <MwItemActions>
        {opens && (isSelf || viewer.can('can_manage_roles')) && (
          <OpenButton id={id} label={isSelf ? 'What you can do' : `What ${member.name} can do`} onOpen={on.onOpen} />
        )}
        {!isSelf && (
          <>
            <QuietButton aria-label={`Message ${member.name}`} onClick={() => on.onMessage(id)}>
              Message
            </QuietButton>
            {(rights.moderates || reports) && (
              <MemberMenu
                row={row}
                rights={rights}
                owner={viewer.owner}
                isTimedOut={isTimedOut}
                resets={resets}
                reports={reports}
                on={on}
              />
            )}
          </>
        )}
      </MwItemActions>
    </Item>
  )
})

function Badges({ row: { role, roles }, isTimedOut }: Pick<MemberItemProps, 'row' | 'isTimedOut'>) {
  const word = role === 'member' ? roles.includes('moderator') && 'Moderator' : role === 'owner' ? 'Owner' : 'Admin'
  return (
    <>
      {word && <SmallBadge>{word}</SmallBadge>}
      {isTimedOut && <SmallBadge variant="outline">Timed out</SmallBadge>}
    </>
  )
}

type BotItemProps = { readonly row: BotRow; readonly seesAccess: boolean; readonly on: Required<MemberListWays> }

function BotItem({ row, seesAccess, on }: BotItemProps) {
  const { id, member, job, paused, canManage } = row
  const { name } = member
  return (
    <Item flush data-follow-ignore="">
      <MemberIdentity
        member={member}
        note={job}
        muted={paused}
        badges={paused && <SmallBadge variant="outline">Paused</SmallBadge>}
      />
      <MwItemActions>
        {seesAccess && <OpenButton id={id} label={`What ${name} can do`} onOpen={on.onOpen} />}
        {canManage && (
          <MoreMenu label={`Manage ${name}`}>
            <MwMenuItem onSelect={() => on.onPauseBot(id, !paused)}>{paused ? 'Resume' : 'Pause'}</MwMenuItem>
            <MwMenuSeparator />
            <MwMenuItem
              destructive
              data-agent-confirm={`Removes ${name}: its sandbox, files and previews go`}
              onSelect={() => on.onRemoveBot(row)}
            >
              Remove
            </MwMenuItem>
          </MoreMenu>
        )}
      </MwItemActions>
    </Item>
  )
}

type OpenButtonProps = { readonly id: string; readonly label: string; readonly onOpen: (id: string) => void }

const OpenButton = ({ id, label, onOpen }: OpenButtonProps) => (
  <QuietButton aria-label={label} data-opens={id} onClick={() => onOpen(id)}>
    Permissions
  </QuietButton>
)
