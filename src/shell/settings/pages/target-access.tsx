import { capabilityRecords } from '#modules/capability/records.ts'
import { capabilityRelations } from '#modules/capability/relations.ts'
import { memberRecords } from '#modules/member/records.ts'
import { serverPlaceId } from '#src/backend/backend.ts'
import { useNativeView } from '#src/backend/modules/native-view.ts'
import { shownName } from '#src/people/looks/chat-person.ts'
import { useMemberCommands } from '#src/settings/members/use-member-commands.ts'
import { type AccessTarget, botTarget, targetRank } from '#src/settings/permissions/access-target.ts'
import { memberSubject } from '#src/settings/permissions/grants.ts'
import { rankAmong } from '#src/places/servers/member-rank.ts'
import { MemberAccess } from '#src/settings/permissions/member-access.tsx'
import { useServerGrants } from '#src/settings/permissions/use-server-grants.ts'
import type { ServerPageProps } from '../settings-page-props.ts'

type TargetProps<Target> = Pick<ServerPageProps, 'workspace' | 'server'> & { readonly target: Target }
type Askers = readonly { readonly id: string; readonly name: string }[]

/** What a person or a bot may do, with the changes that the viewer may make. */
export function TargetAccess(props: TargetProps<AccessTarget> & { readonly askers?: Askers }) {
  const { workspace, server, target, askers } = props
  const { me, can } = workspace
  const { grants, setPermission } = useServerGrants(server)
  const { setRole } = useMemberCommands(server._id)
  const rank = rankAmong(server.members, me.id)
  const isSelf = target.id === me.id
  const mayChange = can('can_manage_roles') && !isSelf && rank > targetRank(target)
  if (!grants) return null
  return (
    <MemberAccess
      serverId={server._id}
      target={target}
      permissions={capabilityRelations}
      grants={grants}
      self={isSelf}
      {...(mayChange && {
        roles: {
          admin: server.owner_id === me.id,
          moderator: rank > 1,
          billingAdmin: server.kind === 'business' && rank > 1,
        },
        editable: can,
      })}
      onRole={async (role, on) => (await setRole(target.id, role, on)) !== undefined}
      onGrant={(permission, on) => setPermission(permission, memberSubject(target.id), on)}
      askers={askers}
    />
  )
}

type NamedBot = { readonly id: string; readonly name: string }

/** The same for a bot, whose roles and askers are read only here. */
export function BotAccess({ server, target: bot, ...rest }: TargetProps<NamedBot>) {
  const placeId = serverPlaceId(server._id)
  const members = useNativeView(memberRecords, 'list', { serverId: server._id, limit: 100 })
  const asking = { scopeId: placeId, object: memberSubject(bot.id), relation: 'can_ask' }
  const askers = useNativeView(capabilityRecords, 'list', asking).data?.map(({ subject }) => {
    const id = subject.replace(/^user:/, '')
    const person = server.members.find(member => member.id === id)
    return { id, name: person ? shownName(person) : id }
  })
  const member = members.data?.items.find(({ memberId }) => memberId === bot.id)
  return <TargetAccess {...rest} server={server} target={botTarget(bot, member)} askers={askers} />
}
