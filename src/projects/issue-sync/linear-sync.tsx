import { useState } from 'react'
import { Button, QuietButton } from '#design/button/button.tsx'
import { LabelledField } from '#design/fields/field.tsx'
import { Input } from '#design/fields/input.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { FailureCallout } from '#design/notices/failure-callout.tsx'
import { MutedText } from '#design/type/text.tsx'
import { CollapsibleSection } from '../rows/collapsible-section.tsx'
import { LinearApiKeyField, LinearTeamSelect, useLinearTeams, WebhookUrlField } from './linear-fields.tsx'
import { ProviderHeading, SyncActions, SyncStatusLines, SyncSwitch } from './sync-parts.tsx'
import type { LinearSync } from './sync-rules.ts'
import type { IssueSync } from './use-issue-sync.ts'

type LinearIssueSyncProps = { readonly sync: IssueSync; readonly canEdit: boolean; readonly webhookUrl: string }

/** Keeps one Linear team's issues in step with the board. */
export function LinearIssueSync({ sync, canEdit, webhookUrl }: LinearIssueSyncProps) {
  const [isSettingUp, setSettingUp] = useState(false)
  const linear = sync.config?.linear
  if (!linear) {
    if (canEdit && isSettingUp) return <LinearSetup sync={sync} onClose={() => setSettingUp(false)} />
    return (
      <MwStack gap={3} align="start">
        <ProviderHeading>Linear</ProviderHeading>
        {canEdit ? (
          <Button variant="secondary" size="small" disabled={sync.isBusy} onClick={() => setSettingUp(true)}>
            Connect Linear
          </Button>
        ) : (
          <MutedText>Not connected</MutedText>
        )}
      </MwStack>
    )
  }
  const { enabled, teamId, teamKey, hasApiKey } = linear
  return (
    <MwStack gap={3}>
      <ProviderHeading connected={enabled}>Linear</ProviderHeading>
      <MutedText>Team {teamKey}</MutedText>
      {canEdit && (
        <SyncSwitch
          label="Enable Linear sync"
          checked={enabled}
          disabled={sync.isBusy}
          onChange={next => void sync.saveLinear({ enabled: next, teamId, teamKey })}
        />
      )}
      <SyncStatusLines provider="linear" sync={sync} />
      {canEdit && (
        <>
          <SyncActions provider="linear" sync={sync} canImport={enabled && hasApiKey} canDisconnect />
          <CollapsibleSection label="Webhook and credentials" defaultOpen={false}>
            <LinearCredentials sync={sync} linear={linear} webhookUrl={webhookUrl} />
          </CollapsibleSection>
        </>
      )}
    </MwStack>
  )
}

function LinearSetup({ sync, onClose }: { readonly sync: IssueSync; readonly onClose: () => void }) {
  const { teams, problem, isLoading, load, clearProblem, forget } = useLinearTeams(sync.listTeams)
  const [apiKey, setApiKey] = useState('')
  const [teamId, setTeamId] = useState<string>()
  const key = apiKey.trim()
  const team = teams?.find(({ id }) => id === teamId)

  const loadTeams = () => {
    if (!key) return
    forget()
    void load(key, loaded => {
      const only = loaded.length === 1 ? loaded[0]?.id : undefined
      setTeamId(current => (loaded.some(({ id }) => id === current) ? current : only))
    })
  }
  const save = async () => {
    if (!team || !key) return
    const isSaved = await sync.saveLinear({ enabled: true, teamId: team.id, teamKey: team.key, apiKey: key })
    if (isSaved) onClose()
  }
  return (
    <MwStack gap={3}>
      <ProviderHeading
        action={
          <QuietButton disabled={sync.isBusy || isLoading} onClick={onClose}>
            Cancel
          </QuietButton>
        }
      >
        Linear
      </ProviderHeading>
      <LinearApiKeyField
        value={apiKey}
        isSaved={false}
        disabled={sync.isBusy}
        isLoading={isLoading}
        onChange={value => {
          setApiKey(value)
          clearProblem()
        }}
        onLoad={loadTeams}
      />
      <FailureCallout>{problem}</FailureCallout>
      {teams && teams.length > 0 && <LinearTeamSelect teams={teams} teamId={teamId} onChange={setTeamId} />}
      {teams?.length === 0 && <MutedText>No Linear teams were found for this API key.</MutedText>}
      <MwRow>
        <Button size="small" disabled={sync.isBusy || isLoading || !key || !team} onClick={save}>
          Save Linear sync
        </Button>
      </MwRow>
    </MwStack>
  )
}

type CredentialsProps = { readonly sync: IssueSync; readonly linear: LinearSync; readonly webhookUrl: string }

function LinearCredentials({ sync, linear, webhookUrl }: CredentialsProps) {
  const { enabled, hasApiKey, hasWebhookSecret } = linear
  const { teams, problem, isLoading, load } = useLinearTeams(sync.listTeams)
  const [apiKey, setApiKey] = useState('')
  const [secret, setSecret] = useState('')
  const [teamId, setTeamId] = useState<string | undefined>(linear.teamId)
  const typed = { apiKey: apiKey.trim(), webhookSecret: secret.trim() }
  const team = teams?.find(({ id }) => id === teamId)
  const isChanged = Boolean(typed.apiKey || typed.webhookSecret || (team && team.id !== linear.teamId))

  const save = async () => {
    const isSaved = await sync.saveLinear({
      enabled,
      teamId: team?.id ?? linear.teamId,
      teamKey: team?.key ?? linear.teamKey,
      ...(typed.apiKey && { apiKey: typed.apiKey }),
      ...(typed.webhookSecret && { webhookSecret: typed.webhookSecret }),
    })
    if (!isSaved) return
    setApiKey('')
    setSecret('')
  }
  const loadTeams = () =>
    void load(typed.apiKey, loaded =>
      setTeamId(current => (loaded.some(({ id }) => id === current) ? current : loaded[0]?.id)),
    )
  return (
    <MwStack gap={4} paddingBlock={2}>
      <WebhookUrlField url={webhookUrl} />
      <LabelledField
        label={`Webhook signing secret ${hasWebhookSecret ? '(Saved)' : '(Optional)'}`}
        disabled={sync.isBusy}
      >
        <Input
          type="password"
          name="webhookSecret"
          autoComplete="off"
          placeholder={hasWebhookSecret ? 'Saved — enter a new secret to replace' : 'Linear signing secret'}
          value={secret}
          onValueChange={setSecret}
        />
      </LabelledField>
      <LinearApiKeyField
        value={apiKey}
        isSaved={hasApiKey}
        disabled={sync.isBusy}
        isLoading={isLoading}
        onChange={setApiKey}
        onLoad={loadTeams}
      />
      <FailureCallout>{problem}</FailureCallout>
      {teams && <LinearTeamSelect teams={teams} teamId={teamId} onChange={setTeamId} />}
      <MwRow>
        <Button size="small" disabled={sync.isBusy || isLoading || !isChanged} onClick={save}>
          Save changes
        </Button>
      </MwRow>
    </MwStack>
  )
}
