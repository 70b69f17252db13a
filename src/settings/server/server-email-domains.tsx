import { accountRecords } from '#modules/account/records.ts'
import type { Account } from '#modules/account/data.ts'
import { serverRecords } from '#modules/server/records.ts'
import { isGuestEmail } from '#src/backend/backend.ts'
import { useNativeView } from '#src/backend/modules/native-view.ts'
import { EmailDomainsSetting } from './email-domains-setting.tsx'

type ServerEmailDomainsProps = {
  readonly serverId: string
  readonly meId: string
  readonly onChange: (domain: string, on: boolean) => void
}

/** The company domains of a business server, and the viewer's own to add. */
export function ServerEmailDomains({ serverId, meId, onChange }: ServerEmailDomainsProps) {
  const server = useNativeView(serverRecords, 'get', { id: serverId }).data
  const me = useNativeView(accountRecords, 'get', { id: meId }).data
  if (!server || !me) return null
  return (
    <EmailDomainsSetting
      domains={server.emailDomains ?? []}
      own={ownDomain(me)}
      onAdd={domain => onChange(domain, true)}
      onRemove={domain => onChange(domain, false)}
    />
  )
}

/** Only of an address that is the person's for sure. */
function ownDomain({ email, emailVerifiedAt }: Account): string | undefined {
  if (!emailVerifiedAt || isGuestEmail(email)) return undefined
  return email.slice(email.lastIndexOf('@') + 1).toLowerCase() || undefined
}
