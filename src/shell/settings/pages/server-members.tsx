import { useMemo } from 'react'
import type { Bot } from '#modules/bot/data.ts'
import { botRecords } from '#modules/bot/records.ts'
import { memberRecords } from '#modules/member/records.ts'
import { toastFailure } from '#src/backend/backend.ts'
import { useNativeView } from '#src/backend/modules/native-view.ts'
import { settleCommand } from '#src/backend/modules/settle-command.ts'
import { closeSettings } from '#src/navigation/settings-location.ts'
import { memberLook } from '#src/people/looks/member-look.ts'
import type { ChatNativeMember } from '#src/places/directory/chat-member.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { type BotRow, type MemberListRow, ServerMemberList } from '#src/settings/members/server-member-list.tsx'
import { useMemberCommands } from '#src/settings/members/use-member-commands.ts'
import type { ServerPageProps } from '../settings-page-props.ts'

type ServerMembersProps = Pick<ServerPageProps, 'workspace' | 'server' | 'onPick'> & { readonly bots: readonly Bot[] }

/** The people and bots of a server, with what the viewer may do about them. */
export function ServerMembers({ workspace, server, bots, onPick }: ServerMembersProps) {
  const { me, can, setDialog, startDm } = workspace
  const { _id: serverId, name: serverName } = server
  const bans = useNativeView(memberRecords, 'bans', can('can_ban') ? { serverId, limit: 100 } : undefined)
  const { pause } = useRecords(botRecords).commands
  const { setRole, timeout, unban } = useMemberCommands(serverId)
  const named = ({ id, member }: MemberListRow | BotRow) => ({ id, name: member.name })
  const ask = (kind: 'remove' | 'ban' | 'report' | 'resetCode') => (row: MemberListRow) =>
    setDialog({ kind, serverId, serverName, member: named(row) })
  const members = useMemo(() => server.members.map(toRow), [server.members])

  return (
    <ServerMemberList
      meId={me.id}
      owner={server.owner_id === me.id}
      can={can}
      members={members}
      bots={bots.map(({ id, name, job, paused = false, makerId }) => ({
        id,
        member: { name, bot: true, seed: id },
        job,
        paused,
        canManage: makerId === me.id,
      }))}
      bans={bans.data?.items.map(({ memberId: id, name = id, reason }) => ({ id, name, reason }))}
      onOpen={onPick}
      onMessage={id => {
        closeSettings()
        setDialog(null)
        startDm(id)
      }}
      onRole={setRole}
      onTimeout={timeout}
      onRemove={ask('remove')}
      onBan={ask('ban')}
      onReport={ask('report')}
      onResetCode={ask('resetCode')}
      onUnban={unban}
      onPauseBot={(id, paused) => void toastFailure(settleCommand(pause({ id, paused }, { direct: true })))}
      onRemoveBot={row => setDialog({ kind: 'removeBot', bot: named(row) })}
    />
  )
}

const toRow = (person: ChatNativeMember): MemberListRow => ({
  id: person.id,
  member: memberLook(person),
  role: person.role,
  roles: person.roles,
  timeout: person.timeout,
  guest: person.isGuest === true,
})
