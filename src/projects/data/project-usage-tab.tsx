import { MwStack } from '#design/layout/stacks.tsx'
import { LoadFailedInline } from '#design/states/load-failed.tsx'
import { MutedText } from '#design/type/text.tsx'
import { walletUsageRecords } from '#modules/wallet/records.ts'
import { useNativeView } from '#src/backend/modules/native-view.ts'
import type { ProjectModels } from '#src/models/settings/project-model-settings.tsx'
import { ProjectUsage } from '../workspace/late-views.ts'
import { summarizeUsage } from './project-usage.ts'

/** The newest steps; older ones aren't counted. */
const MAX_STEPS = 100

type ProjectUsageTabProps = {
  readonly projectId: string
  /** By the id of the thread. */
  readonly threadTitles: ReadonlyMap<string, string>
  readonly models?: ProjectModels
}

/** Reads what a project has used, for as long as somebody looks at it. */
export function ProjectUsageTab({ projectId, threadTitles, models }: ProjectUsageTabProps) {
  const { data, status, refresh } = useNativeView(walletUsageRecords, 'project', { projectId, limit: MAX_STEPS })
  if (!data && status === 'error') return <LoadFailedInline what="usage" onRetry={() => void refresh()} />
  return (
    <MwStack gap={4}>
      <ProjectUsage usage={data && summarizeUsage(projectId, data.items, threadTitles)} models={models} />
      {data?.next !== undefined && <MutedText>Earlier replies aren’t counted.</MutedText>}
    </MwStack>
  )
}
