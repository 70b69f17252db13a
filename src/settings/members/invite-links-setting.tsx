import { SmallButton } from '#design/button/button.tsx'
import { Text } from '#design/type/text.tsx'
import { SettingsGroup } from '#src/forms/setting-rows/settings-group.tsx'
import { SettingsActionRow, SettingsRow } from '#src/forms/setting-rows/settings-rows.tsx'
import { formatShortDate } from '#src/lib/time/format-time.ts'

type InviteRow = {
  readonly code: string
  /** Who made it. */
  readonly by: string
  /** Milliseconds; nothing without an end. */
  readonly expiresAt?: number
  readonly uses: number
  /** Nothing without a limit. */
  readonly maxUses?: number
}

type InviteLinksSettingProps = {
  readonly invites: readonly InviteRow[]
  /** Without a code, all of them. */
  readonly onRevoke: (code?: string) => unknown
}

export const InviteLinksSetting = ({ invites, onRevoke }: InviteLinksSettingProps) => (
  <SettingsGroup
    title="Invite links"
    description="Links that still let people in. A link stops working when it ends, runs out of uses or is revoked."
  >
    {invites.map(invite => (
      <SettingsRow key={invite.code} label={<Text variant="code">{invite.code}</Text>} hint={describe(invite)}>
        <SmallButton
          aria-label={`Revoke ${invite.code}`}
          data-agent-confirm={`Turns off the invite link ${invite.code}`}
          onClick={() => onRevoke(invite.code)}
        >
          Revoke
        </SmallButton>
      </SettingsRow>
    ))}
    {invites.length > 0 ? (
      <SettingsActionRow
        id="server-invites"
        label="Revoke every link"
        hint="Nobody can join with an old link after this. People already here stay."
        action="Revoke all"
        destructive
        onClick={() => onRevoke()}
      />
    ) : (
      <Text data-setting="server-invites">No live invite links.</Text>
    )}
  </SettingsGroup>
)

const describe = ({ by, expiresAt, uses, maxUses }: InviteRow) =>
  [
    `By ${by}`,
    expiresAt === undefined ? 'No end' : `Ends ${formatShortDate(expiresAt)}`,
    maxUses === undefined ? `${uses} used` : `${uses} of ${maxUses} used`,
  ].join(' · ')
