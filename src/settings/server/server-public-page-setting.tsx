import type { Server } from '#modules/server/data.ts'
import { SettingsGroup } from '#src/forms/setting-rows/settings-group.tsx'
import { SettingsActionRow, SettingsRow, SettingsTextField } from '#src/forms/setting-rows/settings-rows.tsx'
import { textIn } from '#src/host/drafts/drafts.ts'

const MAX_DESCRIPTION_CHARS = 300

type ServerPublicPageSettingProps = {
  readonly serverId: string
  readonly description: string
  readonly listing?: Server['listing']
  /** The viewer owns the server. */
  readonly owner: boolean
  readonly isPublic: boolean
  readonly link?: string
  readonly onDescription: (description: string) => Promise<boolean>
  readonly onAsk: () => void
}

export const ServerPublicPageSetting = (props: ServerPublicPageSettingProps) => {
  const { serverId, description, listing, owner, isPublic, link, onDescription, onAsk } = props
  return (
    <SettingsGroup
      title="Public page"
      description={
        isPublic
          ? "People who haven't joined see the name, picture, description, rules and rough counts. Never who's in it."
          : 'The description shows once the server is public.'
      }
    >
      <SettingsTextField
        id="server-description"
        label="Description"
        hint="One or two lines about the server."
        max={MAX_DESCRIPTION_CHARS}
        value={description}
        place={textIn(serverId, `server-description:${serverId}`)}
        onSave={onDescription}
      />
      {isPublic && link && <SettingsRow id="server-page" label="Page link" hint={link} />}
      {isPublic && owner && <Listing listing={listing} onAsk={onAsk} />}
    </SettingsGroup>
  )
}

function Listing({ listing, onAsk }: Pick<ServerPublicPageSettingProps, 'listing' | 'onAsk'>) {
  if (listing === 'listed')
    return <SettingsRow id="server-listing" label="Listed" hint="The server shows in Find a server." />
  if (listing === 'asked')
    return (
      <SettingsRow
        id="server-listing"
        label="Asked to be listed"
        hint="We read each ask by hand. It shows in Find a server once we approve it."
      />
    )
  return (
    <SettingsActionRow
      id="server-listing"
      label="Ask to be listed"
      hint="Needs a description, rules and a confirmed email. We approve each listing by hand."
      action="Ask"
      onClick={onAsk}
    />
  )
}
