import { isRecord } from '#core/json-schema.ts'
import { z } from '#core/zod.ts'
import { modulesPost } from '#src/backend/modules/modules-post.ts'
import type { Preferences } from '#src/host/preferences/preferences.ts'
import type { ContinueSource } from '#src/navigation/dialog-request.ts'

type NewProject = {
  readonly serverId: string
  readonly name: string
  readonly purpose: string
  /** The conversation that it carries on. */
  readonly from?: ContinueSource
  readonly defaults: Preferences['projectDefaults']
}

const Created = z.object({ data: z.object({ groupId: z.string().min(1) }) })
const FAILURE = 'Couldn’t start the project. Try again.'

/** Answers the id of the project, which is also that of its channel. */
export async function createProject({ from, ...fields }: NewProject): Promise<string> {
  const source = from && { name: from.name, channelId: from.channelId, link: from.link }
  const answer = await modulesPost('/projects/create', { ...fields, ...(source && { from: source }) })
  const body: unknown = await answer.json().catch(() => undefined)
  if (!answer.ok) {
    const error = isRecord(body) && isRecord(body.error) ? body.error.message : undefined
    throw new Error(typeof error === 'string' && error ? error : FAILURE)
  }
  const created = Created.safeParse(body)
  if (!created.success) throw new Error(FAILURE)
  return created.data.data.groupId
}
