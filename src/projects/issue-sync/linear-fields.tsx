import { useState } from 'react'
import { Button } from '#design/button/button.tsx'
import { OptionSelect } from '#design/choices/option-select.tsx'
import { LabelledField, MwFieldDescription } from '#design/fields/field.tsx'
import { Input } from '#design/fields/input.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { failureMessage } from '#src/backend/failure-message.ts'
import { useBusy } from '#src/forms/use-busy.ts'
import type { IssueSync } from './use-issue-sync.ts'

export type LinearTeam = Awaited<ReturnType<IssueSync['listTeams']>>[number]

/** The teams that a key reaches, once somebody asks for them. */
export function useLinearTeams(listTeams: IssueSync['listTeams']) {
  const [teams, setTeams] = useState<readonly LinearTeam[]>()
  const [problem, setProblem] = useState<string>()
  const [isLoading, load] = useBusy(async (apiKey: string, onTeams: (teams: readonly LinearTeam[]) => void) => {
    setProblem(undefined)
    try {
      const loaded = await listTeams(apiKey || undefined)
      setTeams(loaded)
      onTeams(loaded)
    } catch (error) {
      setProblem(failureMessage(error, 'Couldn’t load Linear teams. Check your API key.'))
    }
  })
  return {
    teams,
    problem,
    isLoading,
    load,
    clearProblem: () => setProblem(undefined),
    forget: () => setTeams(undefined),
  }
}

type ApiKeyFieldProps = {
  readonly value: string
  readonly isSaved: boolean
  readonly disabled: boolean
  readonly isLoading: boolean
  readonly onChange: (value: string) => void
  readonly onLoad: () => void
}

export const LinearApiKeyField = ({ value, isSaved, disabled, isLoading, onChange, onLoad }: ApiKeyFieldProps) => (
  <LabelledField label={isSaved ? 'API key (Saved)' : 'API key'} disabled={disabled || isLoading}>
    <MwRow gap={2} wrap={false}>
      <MwStack grow>
        <Input
          type="password"
          name="apiKey"
          autoComplete="off"
          placeholder={isSaved ? 'Saved — enter a new key to replace' : 'lin_api_…'}
          value={value}
          onValueChange={onChange}
        />
      </MwStack>
      <Button
        variant="secondary"
        size="small"
        disabled={disabled || isLoading || !(value.trim() || isSaved)}
        onClick={onLoad}
      >
        {isLoading ? 'Loading…' : 'Load teams'}
      </Button>
    </MwRow>
    <MwFieldDescription>Stored write-only and used to list your teams and sync issues.</MwFieldDescription>
  </LabelledField>
)

type TeamSelectProps = {
  readonly teams: readonly LinearTeam[]
  readonly teamId: string | undefined
  readonly onChange: (teamId: string) => void
}

export const LinearTeamSelect = ({ teams, teamId, onChange }: TeamSelectProps) => (
  <LabelledField label="Team">
    <OptionSelect
      label="Linear team"
      placeholder="Choose a Linear team"
      options={teams.map(({ id, key, name }) => ({ value: id, label: `${name} (${key})` }))}
      value={teamId ?? null}
      onChoose={onChange}
    />
  </LabelledField>
)

export function WebhookUrlField({ url }: { readonly url: string }) {
  const [isCopied, setCopied] = useState(false)
  const copy = async () => {
    try {
      await navigator.clipboard.writeText(url)
      setCopied(true)
    } catch {
      defaultToaster.error('Couldn’t copy the address.')
    }
  }
  return (
    <LabelledField label="Webhook URL">
      <MwRow gap={2} wrap={false}>
        <MwStack grow>
          <Input name="webhookUrl" readOnly value={url} />
        </MwStack>
        <Button variant="secondary" size="small" onClick={copy}>
          <MwIcon name={isCopied ? 'check' : 'copy'} size="small" />
          {isCopied ? 'Copied' : 'Copy'}
        </Button>
      </MwRow>
      <MwFieldDescription>Add this URL in Linear webhook settings for Issue and Comment events.</MwFieldDescription>
    </LabelledField>
  )
}
