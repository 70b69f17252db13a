import { backendUrl, useUntil } from '#src/backend/backend.ts'
import { shownName } from '#src/people/looks/chat-person.ts'
import { visibilityPermissionChange } from '#src/settings/permissions/visibility-change.ts'
import { ServerKind } from '#src/settings/seats/server-kind.tsx'
import { ServerGeneralSettings } from '#src/settings/server/server-general-settings.tsx'
import { ServerEmailDomains } from '#src/settings/server/server-email-domains.tsx'
import { ServerPublicPageSetting } from '#src/settings/server/server-public-page-setting.tsx'
import { ServerRulesSetting } from '#src/settings/server/server-rules-setting.tsx'
import { ServerVisibilitySetting } from '#src/settings/server/server-visibility-setting.tsx'
import { useServerCommands } from '#src/settings/server/use-server-commands.ts'
import type { ServerPageProps } from '../settings-page-props.ts'

export function ServerOverviewPage({ workspace, server }: ServerPageProps) {
  const { me, can, setDialog } = workspace
  const { _id: serverId, name, icon, banner, visibility, members, transfer } = server
  const commands = useServerCommands(server)
  const isOffered = useUntil(transfer?.expiresAt)
  const owner = server.owner_id === me.id
  const isPublic = visibility === 'public'
  return (
    <>
      <ServerGeneralSettings
        serverId={serverId}
        serverName={name}
        owner={owner}
        onRename={commands.rename}
        icon={icon}
        banner={banner}
        onImage={commands.setImage}
        onDelete={() => setDialog({ kind: 'deleteServer', serverId, serverName: name })}
        transfer={{
          candidates: members
            .filter(({ id, isGuest }) => id !== me.id && !isGuest)
            .map(member => ({ id: member.id, name: shownName(member) })),
          ...(transfer &&
            isOffered && {
              offeredTo: {
                name: members.find(({ id }) => id === transfer.to)?.name ?? 'someone',
                until: transfer.expiresAt,
              },
            }),
          onOffer: commands.offerOwnership,
          onWithdraw: commands.withdrawOwnership,
        }}
      />
      {can('can_set_visibility') && (
        <ServerVisibilitySetting
          visibility={visibility}
          fixed={server.kind === 'business' && !isPublic}
          onPreview={visibilityPermissionChange}
          onConfirm={next => void commands.setVisibility(next)}
        />
      )}
      <ServerKind server={server} viewerId={me.id} />
      {can('can_manage_server') && (
        <>
          <ServerPublicPageSetting
            serverId={serverId}
            description={server.description ?? ''}
            listing={server.listing}
            owner={owner}
            isPublic={isPublic}
            link={new URL(backendUrl(`/s/${serverId}`), location.href).href}
            onDescription={commands.setDescription}
            onAsk={commands.askListing}
          />
          {server.kind === 'business' && (
            <ServerEmailDomains serverId={serverId} meId={me.id} onChange={commands.setEmailDomain} />
          )}
          <ServerRulesSetting serverId={serverId} rules={server.rules ?? ''} onSave={commands.setRules} />
        </>
      )}
    </>
  )
}
