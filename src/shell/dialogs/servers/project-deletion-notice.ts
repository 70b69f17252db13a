import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { modulesPost } from '#src/backend/modules/modules-post.ts'
import { type Cleaned, cleanupProjectRows } from './project-deletion.ts'

const TEXTS: Readonly<Record<Exclude<Cleaned, 'done'>, string>> = {
  codeFailed: "was deleted, but its code wasn't.",
  unreachable: "was deleted, but the server couldn't be reached to finish clearing it.",
  failed: 'was deleted, but not everything in it was cleared.',
}

/** Says what is left of a deleted project, and offers to clear it again until nothing is. */
export function showProjectCleanupResult(name: string, projectId: string, removeCode: boolean, cleaned: Cleaned): void {
  if (cleaned === 'done') return
  const isCodeOwed = removeCode || cleaned === 'codeFailed'
  const clearAgain = async () => {
    const next = await cleanupProjectRows({ projectId, removeCode: isCodeOwed, call: modulesPost })
    if (next === 'done') defaultToaster.success(`${name} was deleted.`)
    else showProjectCleanupResult(name, projectId, isCodeOwed, next)
  }
  defaultToaster.error({
    title: `${name} ${TEXTS[cleaned]}`,
    duration: Infinity,
    action: { label: 'Try again', onAction: () => void clearAgain() },
  })
}
