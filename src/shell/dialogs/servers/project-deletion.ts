import { z } from '#core/zod.ts'
import { Binding } from '#modules/binding/data.ts'
import { Thread } from '#modules/thread/data.ts'
import { isNetworkFailure } from '#src/backend/backend.ts'
import type { modulesPost } from '#src/backend/modules/modules-post.ts'
import { errorCodeOf } from '#src/lib/error-code.ts'
import type { ProjectDeletionCheck } from '#src/navigation/dialog-request.ts'
import { errorStatus } from '#src/records/record-errors.ts'

/** Asks an endpoint of the backend. */
export type Call = typeof modulesPost
type ProjectCall = { readonly projectId: string; readonly call: Call }

/** Finds out what goes with a project. Fails when that can't be told: nobody should delete what they don't know of. */
export async function checkProjectDeletion({ projectId, call }: ProjectCall): Promise<ProjectDeletionCheck> {
  const [bindings, threads] = await Promise.all([
    call('/orpc/binding/list', { placeId: projectId }).then(answer => read(answer, z.array(Binding))),
    call('/orpc/thread/list', { projectId }).then(answer => read(answer, z.array(Thread))),
  ])
  const holds = (host: string) =>
    bindings.some(({ kind, thingId }) => kind === 'repository' && thingId.startsWith(`${host}:`))
  return {
    ownCode: holds('artifacts'),
    github: holds('github'),
    working: threads.filter(({ state, asideUntil }) => state === 'working' && !asideUntil).length,
  }
}

async function read<Schema extends z.ZodType>(answer: Response, schema: Schema): Promise<z.output<Schema>> {
  if (!answer.ok) throw new Error(`The project's contents were answered with ${answer.status}`)
  return schema.parse(await answer.json())
}

const CHAT = 'Its chat, threads, tickets, memory'

/** What is lost. `failed`: the deletion was begun already, and its threads have stopped. */
export function projectDeletionText({ ownCode, github, working }: ProjectDeletionCheck, failed: boolean): string {
  const lost = !ownCode
    ? `${CHAT} and files are deleted for everyone.`
    : github
      ? `${CHAT}, files and code are deleted for everyone. The repository on GitHub isn't touched, but it doesn't have all of this project's code, and the rest can't be brought back.`
      : `${CHAT}, files and code are deleted for everyone, and the code can't be brought back.`
  if (failed || working === 0) return lost
  return `${lost} ${working === 1 ? '1 thread is working' : `${working} threads are working`} and will stop.`
}

/** How far the clearing of a project's contents came. `codeFailed`: only its code is left. */
export type Cleaned = 'done' | 'codeFailed' | 'failed' | 'unreachable'
export type ProjectDeletion = 'done' | 'gone' | 'refused' | 'failed' | 'unreachable'

type CleanupOptions = ProjectCall & { readonly removeCode: boolean }
type DeletionOptions = CleanupOptions & {
  readonly removeChannel: () => Promise<unknown>
  /** Hears how the clearing ended, which nobody has to wait for. */
  readonly afterwards: (cleaned: Cleaned) => void
}

/** Takes a project away from everybody, and clears what it held in the background. */
export async function deleteProjectPlace(options: DeletionOptions): Promise<ProjectDeletion> {
  const { removeChannel, afterwards, ...cleanup } = options
  try {
    await removeChannel()
  } catch (error) {
    return deletionFailure(error)
  }
  void cleanupProjectRows(cleanup).then(afterwards)
  return 'done'
}

const REFUSED = ['UNAUTHORIZED', 'FORBIDDEN', 'NOT_ALLOWED']

function deletionFailure(error: unknown): ProjectDeletion {
  const [status, code = ''] = [errorStatus(error), errorCodeOf(error)]
  if (status === 404 || code === 'NOT_FOUND') return 'gone'
  if (status === 401 || status === 403 || REFUSED.includes(code)) return 'refused'
  return isNetworkFailure(error) ? 'unreachable' : 'failed'
}

const CLEANUP_MS = 120_000
const CODE_STEP = 'gitHost.removeStore'
const Leftovers = z.object({
  data: z.object({ failed: z.array(z.string()).default([]), left: z.array(z.unknown()).default([]) }),
})

export async function cleanupProjectRows({ projectId, removeCode, call }: CleanupOptions): Promise<Cleaned> {
  const body = { projectId, ...(removeCode && { removeStore: true }) }
  try {
    const answer = await call('/project-rows/remove', body, CLEANUP_MS)
    if (answer.status === 404) return 'done'
    if (!answer.ok) return 'failed'
    const leftovers = Leftovers.safeParse(await answer.json())
    if (!leftovers.success) return 'failed'
    const { failed, left } = leftovers.data.data
    if (left.length > 0 || failed.some(step => !step.startsWith(CODE_STEP))) return 'failed'
    return failed.length > 0 ? 'codeFailed' : 'done'
  } catch {
    return 'unreachable'
  }
}
