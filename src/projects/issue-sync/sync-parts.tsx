import type { ReactNode } from 'react'
import { Button, QuietButton } from '#design/button/button.tsx'
import { MwSwitchThumb, Switch } from '#design/choices/switch.tsx'
import {
  MwSettingRowControl,
  MwSettingRowDescription,
  MwSettingRowLabel,
  SettingRow,
} from '#design/fields/setting-row.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { Badge } from '#design/indicators/badge.tsx'
import { MwRow } from '#design/layout/stacks.tsx'
import { FailureCallout } from '#design/notices/failure-callout.tsx'
import { MwHeading } from '#design/type/heading.tsx'
import { MutedText } from '#design/type/text.tsx'
import { formatDateTime } from '#src/lib/time/format-time.ts'
import type { IssueSync, Provider } from './use-issue-sync.ts'

const names = { github: 'GitHub', linear: 'Linear' } as const

type ProviderHeadingProps = { readonly children: string; readonly connected?: boolean; readonly action?: ReactNode }

export const ProviderHeading = ({ children, connected, action }: ProviderHeadingProps) => (
  <MwRow gap={2}>
    <MwHeading level="h3">{children}</MwHeading>
    {connected !== undefined && (
      <Badge variant={connected ? 'primary' : 'secondary'}>{connected ? 'Connected' : 'Off'}</Badge>
    )}
    {action}
  </MwRow>
)

type SyncSwitchProps = {
  readonly label: string
  readonly description?: string
  readonly checked: boolean
  readonly disabled: boolean
  readonly onChange: (checked: boolean) => void
}

export const SyncSwitch = ({ label, description, checked, disabled, onChange }: SyncSwitchProps) => (
  <SettingRow disabled={disabled}>
    <MwSettingRowLabel>{label}</MwSettingRowLabel>
    {description && <MwSettingRowDescription>{description}</MwSettingRowDescription>}
    <MwSettingRowControl>
      <Switch checked={checked} onCheckedChange={next => onChange(next)}>
        <MwSwitchThumb />
      </Switch>
    </MwSettingRowControl>
  </SettingRow>
)

type ProviderProps = { readonly provider: Provider; readonly sync: IssueSync }

/** How the last sync went. */
export function SyncStatusLines({ provider, sync: { config, imported } }: ProviderProps) {
  const { lastSyncedAt, lastError } = config?.[provider] ?? {}
  return (
    <>
      {lastSyncedAt && <MutedText>Last synced {formatDateTime(new Date(lastSyncedAt))}</MutedText>}
      {imported[provider] && <MutedText role="status">{imported[provider]}</MutedText>}
      {lastError && <FailureCallout title={`${names[provider]} sync error`}>{lastError}</FailureCallout>}
    </>
  )
}

type SyncActionsProps = ProviderProps & { readonly canImport?: boolean; readonly canDisconnect?: boolean }

export const SyncActions = ({ provider, sync, canImport = true, canDisconnect = false }: SyncActionsProps) =>
  (canImport || canDisconnect) && (
    <MwRow gap={2}>
      {canImport && (
        <Button
          variant="secondary"
          size="small"
          disabled={sync.isBusy}
          onClick={() => void sync.importIssues(provider)}
        >
          <MwIcon name="rotate" size="small" />
          Import issues
        </Button>
      )}
      {canDisconnect && (
        <QuietButton disabled={sync.isBusy} onClick={() => void sync.disconnect(provider)}>
          Disconnect
        </QuietButton>
      )}
    </MwRow>
  )
