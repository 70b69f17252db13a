import { useState } from 'react'
import { Badge } from '#design/indicators/badge.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { DialogHeading, MwDialogBody } from '#design/overlays/dialog-parts.tsx'
import { Dialog } from '#design/overlays/dialog.tsx'
import { Meta, MutedText, Text } from '#design/type/text.tsx'
import type { OpsAuditEntry } from '#modules/ops/data.ts'
import { FilterButtons } from '#src/forms/filter-buttons.tsx'
import type { OpsData } from '../console/ops-data.ts'
import { opsAgo } from '../console/ops-values.ts'
import { OpsEmpty } from '../parts/ops-panel.tsx'

const auditFilters = [
  { id: 'all', label: 'All' },
  { id: 'flag', label: 'Flags' },
  { id: 'support', label: 'Support' },
  { id: 'error', label: 'Errors' },
] as const

type OpsAuditLogProps = {
  readonly open: boolean
  readonly onOpenChange: (open: boolean) => void
  readonly data: Pick<OpsData, 'audit'>
}

/** Who changed what, newest first. The filter stays chosen while the dialog is closed. */
export function OpsAuditLog({ open, onOpenChange, data }: OpsAuditLogProps) {
  const [filter, setFilter] = useState<(typeof auditFilters)[number]['id']>('all')
  const entries = data.audit.filter(({ category }) => filter === 'all' || category === filter)
  return (
    <Dialog open={open} onOpenChange={onOpenChange} size="wide" aria-label="Operator audit log">
      <DialogHeading title="Audit log">
        Flag updates, error resolutions, server overrides, and guarded support actions.
      </DialogHeading>
      <FilterButtons filters={auditFilters} chosen={filter} onChoose={setFilter} />
      <MwDialogBody>
        {entries.length === 0 ? (
          <OpsEmpty
            title="No audit entries"
            description="Actions taken in the Ops Console or via MCP tools appear here with actor and diff."
          />
        ) : (
          <MwStack as="ul" gap={4} padding={0}>
            {entries.map(entry => (
              <AuditRow key={entry.id} entry={entry} actor={entry.actorId} />
            ))}
          </MwStack>
        )}
      </MwDialogBody>
    </Dialog>
  )
}

const AuditRow = ({ entry, actor }: { readonly entry: OpsAuditEntry; readonly actor: string }) => (
  <MwStack as="li" gap={1}>
    <MwRow justify="between" gap={3}>
      <MwRow gap={2}>
        <Badge variant="outline">{entry.category}</Badge>
        <Text variant="label">{entry.summary}</Text>
      </MwRow>
      <Meta>{opsAgo(entry.at)}</Meta>
    </MwRow>
    <MwRow justify="between" gap={3}>
      <MutedText variant="code">
        {actor} · {entry.targetKey}
      </MutedText>
      <Text variant="code">
        {entry.fromValue} → {entry.toValue}
      </Text>
    </MwRow>
    {entry.reason && <MutedText>{entry.reason}</MutedText>}
  </MwStack>
)
