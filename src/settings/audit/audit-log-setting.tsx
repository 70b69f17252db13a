import { SmallButton } from '#design/button/button.tsx'
import { MutedText, Text } from '#design/type/text.tsx'
import { auditKinds as knownKinds } from '#modules/server/data.ts'
import { OptionSelect } from '#design/choices/option-select.tsx'
import { MwRow } from '#design/layout/stacks.tsx'
import { Time } from '#design/type/time.tsx'
import { SettingsGroup } from '#src/forms/setting-rows/settings-group.tsx'
import { SettingsRow } from '#src/forms/setting-rows/settings-rows.tsx'
import { formatShortDateTime } from '#src/lib/time/format-time.ts'
import { auditEntryText } from './audit-entry-text.ts'
import { AuditExportForm, type AuditExportProps } from './audit-export-form.tsx'
import type { AuditRow } from './audit-row.ts'

export type AuditKind = (typeof knownKinds)[number]
export type AuditFilter = AuditKind | 'all'

/** In the order of the menu. */
const auditKinds: readonly { readonly value: AuditFilter; readonly label: string }[] = [
  { value: 'all', label: 'Everything' },
  { value: 'moderation', label: 'Moderation' },
  { value: 'role', label: 'Roles' },
  { value: 'permission', label: 'Permissions' },
  { value: 'channel_access', label: 'Channel access' },
  { value: 'ownership', label: 'Ownership' },
  { value: 'visibility', label: 'Visibility' },
  { value: 'invite', label: 'Invites' },
  { value: 'report', label: 'Reports' },
  { value: 'joins', label: 'Joins' },
  { value: 'publish', label: 'Publishes' },
  { value: 'limit', label: 'Limits' },
  { value: 'secret', label: 'Secrets' },
  { value: 'billing', label: 'Billing' },
  { value: 'email_domain', label: 'Email domains' },
  { value: 'engine', label: 'Engine' },
  { value: 'infrastructure', label: 'Infrastructure' },
  { value: 'export', label: 'Exports' },
]

type AuditLogSettingProps = AuditExportProps & {
  /** Nothing while the first ones are read. */
  readonly rows?: readonly AuditRow[]
  readonly kind: AuditFilter
  readonly onKind: (kind: AuditFilter) => void
  /** Absent when there is nothing older. */
  readonly onOlder?: () => void
}

export const AuditLogSetting = ({ rows, kind, onKind, onOlder, onExport, exporting }: AuditLogSettingProps) => (
  <SettingsGroup description="Who changed what in this server. Rows stay for the life of the server.">
    <SettingsRow id="server-audit" label="Show">
      <OptionSelect label="Show" options={auditKinds} value={kind} onChoose={onKind} />
    </SettingsRow>
    <AuditExportForm onExport={onExport} exporting={exporting} />
    {!rows && <MutedText role="status">Loading…</MutedText>}
    {rows?.length === 0 && <MutedText>Nothing here yet.</MutedText>}
    {rows?.map(row => (
      <AuditLine key={row.id} row={row} />
    ))}
    {onOlder && <SmallButton onClick={onOlder}>Load older</SmallButton>}
  </SettingsGroup>
)

const AuditLine = ({ row }: { readonly row: AuditRow }) => (
  <MwRow gap={4} justify="between" align="baseline" wrap={false}>
    <Text>
      <strong>{row.by}</strong>
      {row.forName && <MutedText> for {row.forName}</MutedText>} {auditEntryText(row)}
    </Text>
    <Time dateTime={new Date(row.at).toISOString()}>{formatShortDateTime(row.at)}</Time>
  </MwRow>
)
