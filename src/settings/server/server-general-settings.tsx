import { SettingsGroup } from '#src/forms/setting-rows/settings-group.tsx'
import { SettingsImageRow } from '#src/forms/setting-rows/settings-image-row.tsx'
import { SettingsHoldRow, SettingsTextField } from '#src/forms/setting-rows/settings-rows.tsx'
import { textIn } from '#src/host/drafts/drafts.ts'
import { type OwnershipTransferProps, OwnershipTransferSetting } from './ownership-transfer-setting.tsx'

const MAX_NAME_CHARS = 100

type ServerGeneralSettingsProps = {
  readonly serverId: string
  readonly serverName: string
  /** The viewer owns it. */
  readonly owner: boolean
  readonly onRename: (name: string) => Promise<boolean>
  /** Addresses of pictures. */
  readonly icon?: string
  readonly banner?: string
  /** Without a file the picture is taken off. Gives false when that failed. */
  readonly onImage: (which: 'icon' | 'banner', file?: File) => Promise<boolean>
  readonly onDelete: () => void
  readonly transfer: OwnershipTransferProps
}

export function ServerGeneralSettings(props: ServerGeneralSettingsProps) {
  const { serverId, serverName, owner, onRename, icon, banner, onImage, onDelete, transfer } = props
  return (
    <>
      <SettingsGroup description="Changes show for everyone in the server.">
        <SettingsTextField
          id="server-name"
          label="Server name"
          max={MAX_NAME_CHARS}
          value={serverName}
          place={textIn(serverId, `server-name:${serverId}`)}
          required
          onSave={onRename}
        />
        <SettingsImageRow
          label="Server icon"
          hint="Shown on the server list. Square images look best."
          url={icon}
          onPick={file => onImage('icon', file)}
          onRemove={() => onImage('icon')}
        />
        <SettingsImageRow
          label="Banner"
          hint="Shown over the channel list. Wide images look best."
          url={banner}
          wide
          onPick={file => onImage('banner', file)}
          onRemove={() => onImage('banner')}
        />
      </SettingsGroup>
      {owner && (
        <>
          <SettingsGroup title="Ownership">
            <OwnershipTransferSetting {...transfer} />
          </SettingsGroup>
          <SettingsGroup title="Delete">
            <SettingsHoldRow
              id="server-delete"
              label="Delete this server"
              hint="Its channels and messages are deleted for everyone. You're asked once more before it happens."
              action="Hold to delete"
              onHold={onDelete}
            />
          </SettingsGroup>
        </>
      )}
    </>
  )
}
