import { useState } from 'react'
import { OptionSelect } from '#design/choices/option-select.tsx'
import { LabelledField, MwFieldDescription } from '#design/fields/field.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { MutedText } from '#design/type/text.tsx'
import { ProviderHeading, SyncActions, SyncStatusLines, SyncSwitch } from './sync-parts.tsx'
import { syncChoice, uniqueRepos } from './sync-rules.ts'
import type { IssueSync } from './use-issue-sync.ts'

type GitHubIssueSyncProps = {
  readonly sync: IssueSync
  readonly canEdit: boolean
  readonly boundRepos: readonly string[]
}

/** Keeps one linked repository's issues in step with the board. */
export function GitHubIssueSync({ sync, canEdit, boundRepos }: GitHubIssueSyncProps) {
  const { repositories, synced, preferred } = syncChoice(boundRepos, sync.config?.github)
  const [picked, setPicked] = useState<string>()
  const chosen = picked !== undefined && repositories.includes(picked) ? picked : preferred
  const isConnected = synced !== undefined
  const isLinked = uniqueRepos(boundRepos).length > 0

  if (!chosen) {
    return (
      <MwStack gap={3}>
        <ProviderHeading>GitHub Issues</ProviderHeading>
        <MutedText>Link a GitHub repository above to sync issues.</MutedText>
      </MwStack>
    )
  }
  const status = <SyncStatusLines provider="github" sync={sync} />
  if (!canEdit) {
    return (
      <MwStack gap={3}>
        <ProviderHeading connected={isConnected}>GitHub Issues</ProviderHeading>
        <MutedText>{isConnected ? `Syncing with ${synced}` : 'Not connected'}</MutedText>
        {status}
      </MwStack>
    )
  }
  const hasChoice = repositories.length > 1
  const repo = hasChoice ? chosen : (synced ?? chosen)
  const pick = (next: string) => {
    setPicked(next)
    if (isConnected && next !== synced) void sync.saveGitHub({ enabled: true, repo: next })
  }
  return (
    <MwStack gap={3}>
      <ProviderHeading connected={isConnected}>GitHub Issues</ProviderHeading>
      <SyncSwitch
        label={hasChoice ? 'Sync GitHub issues' : `Sync GitHub issues with ${repo}`}
        description={hasChoice ? undefined : isLinked ? KEEPS_IN_STEP : `Syncing with ${repo}`}
        checked={isConnected}
        disabled={sync.isBusy}
        onChange={enabled => void sync.saveGitHub({ enabled, repo })}
      />
      {hasChoice && (
        <LabelledField label="Repository" disabled={sync.isBusy}>
          <OptionSelect
            label="GitHub repository"
            placeholder="Choose a repository"
            options={repositories.map(name => ({ value: name, label: name }))}
            value={chosen}
            onChoose={pick}
          />
          <MwFieldDescription>
            Syncs open and closed GitHub issues and comments with this project’s board.
          </MwFieldDescription>
        </LabelledField>
      )}
      {status}
      {isConnected && <SyncActions provider="github" sync={sync} canDisconnect={!isLinked} />}
    </MwStack>
  )
}

const KEEPS_IN_STEP = 'Keeps open and closed GitHub issues and comments in step with this project’s board.'
