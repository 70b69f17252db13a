import { MutedText } from '#design/type/text.tsx'
import type { Invite } from '#modules/member/data.ts'
import { botRecords } from '#modules/bot/records.ts'
import { memberRecords } from '#modules/member/records.ts'
import { serverPlaceId } from '#src/backend/backend.ts'
import { useNativeView } from '#src/backend/modules/native-view.ts'
import { SettingsGroup } from '#src/forms/setting-rows/settings-group.tsx'
import { closeSettings } from '#src/navigation/settings-location.ts'
import { useNames } from '#src/places/directory/use-names.ts'
import type { ServerView } from '#src/places/directory/use-server-view.ts'
import { InviteLinksSetting } from '#src/settings/members/invite-links-setting.tsx'
import { PauseJoinsSetting } from '#src/settings/members/pause-joins-setting.tsx'
import { ServerMembersSetting } from '#src/settings/members/server-members-setting.tsx'
import { useJoinsPaused } from '#src/settings/members/use-joins-paused.ts'
import { useMemberCommands } from '#src/settings/members/use-member-commands.ts'
import { MemberSeat, ServerSeats } from '#src/settings/seats/server-seats.tsx'
import { useServerSeats } from '#src/settings/seats/use-server-seats.ts'
import { personTarget } from '#src/settings/permissions/access-target.ts'
import type { ServerPageProps } from '../settings-page-props.ts'
import { BackButton } from './back-button.tsx'
import { ServerMembers } from './server-members.tsx'
import { BotAccess, TargetAccess } from './target-access.tsx'

/** The most that the backend lists at once. */
const LIMIT = 100

export function ServerPeoplePage(props: ServerPageProps) {
  const { workspace, server, picked, onPick } = props
  const { can, guest, startInvite } = workspace
  const placeId = serverPlaceId(server._id)
  const bots = useNativeView(botRecords, 'listInPlace', { placeId, limit: LIMIT }).data?.items
  const managesInvites = can('can_manage_invites')
  const invites = useNativeView(memberRecords, 'invites', managesInvites ? { serverId: server._id } : undefined)
  // A pause is told only once: also before the links are read, and while a person's view is open.
  const joins = useJoinsPaused(server._id, managesInvites)
  const seats = useServerSeats(server)
  const isLoading = seats.isLoading || (managesInvites && invites.status === 'loading')
  const access = pickedAccess(props, bots)
  if (picked && access)
    return (
      <>
        <BackButton onClick={() => onPick()}>Back to People</BackButton>
        {access}
        <MemberSeat server={server} viewerId={workspace.me.id} memberId={picked} />
      </>
    )

  const invite = () => {
    closeSettings()
    startInvite()
  }
  return (
    <ServerMembersSetting
      onInvite={can('can_invite') && !guest ? invite : undefined}
      invites={
        <>
          {invites.data && <Joining server={server} invites={invites.data} joins={joins} />}
          <ServerSeats server={server} viewerId={workspace.me.id} place="people" />
        </>
      }
    >
      {/* What stands above would push them down under the pointer. */}
      {isLoading ? (
        <MutedText role="status">Loading…</MutedText>
      ) : (
        <ServerMembers workspace={workspace} server={server} bots={bots ?? []} onPick={onPick} />
      )}
    </ServerMembersSetting>
  )
}

type Bots = readonly { readonly id: string; readonly name: string }[]

/** The view of the picked person or bot. Nothing once they have left. */
function pickedAccess({ workspace, server, picked }: ServerPageProps, bots: Bots = []) {
  const member = server.members.find(({ id }) => id === picked)
  const at = { workspace, server }
  if (member) return <TargetAccess key={picked} {...at} target={personTarget(member)} />
  const bot = bots.find(({ id }) => id === picked)
  return bot && <BotAccess key={picked} {...at} target={bot} />
}

type JoiningProps = {
  readonly server: ServerView
  readonly invites: readonly Invite[]
  readonly joins: ReturnType<typeof useJoinsPaused>
}

/** How people get in. */
function Joining({ server, invites, joins: { pausedUntil, pause } }: JoiningProps) {
  const { revokeInvite } = useMemberCommands(server._id)
  const nameOf = useNames(invites.map(({ createdBy }) => createdBy))
  const toRow = ({ code, createdBy, expiresAt, uses, maxUses }: Invite) => ({
    code,
    by: nameOf(createdBy),
    expiresAt: expiresAt === undefined ? undefined : Date.parse(expiresAt),
    uses,
    maxUses,
  })
  return (
    <>
      <SettingsGroup title="Joins">
        <PauseJoinsSetting pausedUntil={pausedUntil} onPause={hours => void pause(hours)} />
      </SettingsGroup>
      <InviteLinksSetting invites={invites.map(toRow)} onRevoke={revokeInvite} />
    </>
  )
}
