import { SmallButton } from '#design/button/button.tsx'
import { Text } from '#design/type/text.tsx'
import { SettingsGroup } from '#src/forms/setting-rows/settings-group.tsx'
import { SettingsActionRow, SettingsRow } from '#src/forms/setting-rows/settings-rows.tsx'

type EmailDomainsSettingProps = {
  readonly domains: readonly string[]
  /** Of the viewer's verified address. */
  readonly own?: string
  readonly onAdd: (domain: string) => void
  readonly onRemove: (domain: string) => unknown
}

export const EmailDomainsSetting = ({ domains, own, onAdd, onRemove }: EmailDomainsSettingProps) => (
  <SettingsGroup
    title="Company email domains"
    description="With a domain here, only people with a verified email at it can join, invite or not. Bots can still be added."
  >
    {domains.map(domain => (
      <SettingsRow key={domain} label={domain} hint="People with a verified email here can join.">
        <SmallButton
          aria-label={`Remove ${domain}`}
          data-agent-confirm={`Lets people without an email at ${domain} join again`}
          onClick={() => onRemove(domain)}
        >
          Remove
        </SmallButton>
      </SettingsRow>
    ))}
    {own === undefined && (
      <Text data-setting="server-email-domains">Verify your email to add your company's domain.</Text>
    )}
    {own !== undefined && !domains.includes(own) && (
      <SettingsActionRow
        id="server-email-domains"
        label={`Add ${own}`}
        hint="Your own verified email's domain. Someone at another domain adds theirs."
        action="Add"
        onClick={() => onAdd(own)}
      />
    )}
  </SettingsGroup>
)
