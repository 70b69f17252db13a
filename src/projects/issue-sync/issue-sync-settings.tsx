import { MwIcon } from '#design/icons/icon.tsx'
import { Separator } from '#design/layout/separator.tsx'
import { FailureCallout } from '#design/notices/failure-callout.tsx'
import { LoadingLine } from '#design/states/loading-line.tsx'
import { backendUrl } from '#src/backend/backend.ts'
import {
  SectionCard,
  SectionCardBody,
  SectionCardHeader,
  SectionCardIcon,
  SectionCardLine,
  SectionCardTitle,
} from '../rows/section-card.tsx'
import { GitHubIssueSync } from './github-sync.tsx'
import { LinearIssueSync } from './linear-sync.tsx'
import { linearWebhookUrl } from './sync-rules.ts'
import { useIssueSync } from './use-issue-sync.ts'

type IssueSyncSettingsProps = {
  readonly projectId: string
  readonly canEdit: boolean
  /** Full names of the linked repositories. */
  readonly boundRepos: readonly string[]
}

/** Which issues elsewhere are kept in step with the board. */
export function IssueSyncSettings({ projectId, canEdit, boundRepos }: IssueSyncSettingsProps) {
  const sync = useIssueSync(projectId)
  const { status, config, problem } = sync
  return (
    <SectionCard defaultOpen>
      <SectionCardHeader>
        <SectionCardIcon>
          <MwIcon name="link" />
        </SectionCardIcon>
        <SectionCardTitle>Issue sync</SectionCardTitle>
        <SectionCardLine>Keep GitHub Issues or Linear in step with this project’s board.</SectionCardLine>
      </SectionCardHeader>
      <SectionCardBody>
        {config ? (
          <>
            <FailureCallout>{problem}</FailureCallout>
            <GitHubIssueSync sync={sync} canEdit={canEdit} boundRepos={boundRepos} />
            <Separator />
            <LinearIssueSync sync={sync} canEdit={canEdit} webhookUrl={linearWebhookUrl(projectId, backendUrl(''))} />
          </>
        ) : status === 'error' ? (
          <FailureCallout>Couldn’t load issue sync settings. Try again in a moment.</FailureCallout>
        ) : (
          <LoadingLine>Loading issue sync…</LoadingLine>
        )}
      </SectionCardBody>
    </SectionCard>
  )
}
