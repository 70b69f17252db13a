import * as stylex from '@stylexjs/stylex'
import type { ReactNode } from 'react'
import { identityInitials, identityTint } from '#design/avatar/identity.ts'
import { Avatar, MwAvatarFallback } from '#design/avatar/avatar.tsx'
import { LinkButton } from '#design/button/link-button.tsx'
import { Meter, MwMeterIndicator, MwMeterTrack } from '#design/indicators/meter.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { MwTableCell } from '#design/table/table.tsx'
import { MutedText } from '#design/type/text.tsx'
import type { OpsTarget } from '../console/ops-values.ts'
import { RowButton, SubjectCell } from '../parts/table-rows.tsx'
import { TonedText } from '../parts/tones.tsx'
import type { DirectoryTableProps } from './directory-table.tsx'

type NameCellProps = {
  readonly id: string
  readonly name: string
  readonly shape: 'circle' | 'tile'
  /** Beside the name. */
  readonly children?: ReactNode
  readonly detail: ReactNode
}

/** Who or what the row is about. */
export const NameCell = ({ id, name, shape, children, detail }: NameCellProps) => (
  <SubjectCell>
    <MwRow gap={3} wrap={false} paddingBlock={1}>
      <Avatar size="small" shape={shape} tone={identityTint(id)} aria-hidden="true">
        <MwAvatarFallback>{identityInitials(name)}</MwAvatarFallback>
      </Avatar>
      <MwStack gap={0}>
        <MwRow gap={2}>
          <RowButton>{name}</RowButton>
          {children}
        </MwRow>
        {detail}
      </MwStack>
    </MwRow>
  </SubjectCell>
)

type RecordLinkProps = Pick<DirectoryTableProps<never>, 'onSelect'> & {
  readonly target: OpsTarget
  readonly children: ReactNode
}

/** Leads to another record than that of its row. */
export const RecordLink = ({ target, onSelect, children }: RecordLinkProps) => (
  <LinkButton
    onClick={event => {
      event.stopPropagation() // the row would be selected
      onSelect(target)
    }}
  >
    {children}
  </LinkButton>
)

type TenantCellProps = Pick<DirectoryTableProps<never>, 'onSelect'> & {
  readonly tenantId: string | null
  readonly tenantName: string
}

export const TenantCell = ({ tenantId, tenantName, onSelect }: TenantCellProps) => (
  <MwTableCell muted>
    {tenantId === null ? (
      '—'
    ) : (
      <RecordLink target={{ kind: 'tenant', id: tenantId }} onSelect={onSelect}>
        {tenantName}
      </RecordLink>
    )}
  </MwTableCell>
)

type UsageCellProps = {
  readonly label: string
  /** In percent, at most 100. */
  readonly share: number
  readonly tone: 'warning' | 'destructive' | undefined
  readonly text: string
  readonly textTone: 'warning' | 'muted' | undefined
}

/** How much of something is used up. */
export const UsageCell = ({ label, share, tone, text, textTone }: UsageCellProps) => (
  <MwTableCell>
    <MwRow gap={2} wrap={false}>
      <Meter value={share} aria-label={label} className={stylex.props(styles.meter).className}>
        <MwMeterTrack>
          <MwMeterIndicator tone={tone} />
        </MwMeterTrack>
      </Meter>
      <span {...stylex.props(styles.usage)}>
        <TonedText variant="code" tone={textTone}>
          {text}
        </TonedText>
      </span>
    </MwRow>
  </MwTableCell>
)

type CreditsCellProps = { readonly comped: boolean; readonly isLow: boolean; readonly children: string }

export const CreditsCell = ({ comped, isLow, children }: CreditsCellProps) => (
  <MwTableCell numeric>
    {comped ? <MutedText>Comped</MutedText> : <TonedText tone={isLow ? 'warning' : undefined}>{children}</TonedText>}
  </MwTableCell>
)

const styles = stylex.create({
  meter: { flexShrink: 0, width: '4rem' },
  usage: { flexShrink: 0, whiteSpace: 'nowrap' },
})
