import { isRecord } from '#core/json-schema.ts'
import type { z } from '#core/zod.ts'
import { readReceived } from '#src/lib/received-json.ts'

type Failures = { readonly failed: string; readonly unreadable: string }

/** Reads the answer of an endpoint that belongs to no module. A refusal is thrown in the backend's own words. */
export async function postedAnswer<Schema extends z.ZodType>(
  answer: Response,
  schema: Schema,
  { failed, unreadable }: Failures,
): Promise<z.output<Schema>> {
  const body: unknown = readReceived(await answer.text().catch(() => ''))
  if (!answer.ok) {
    const message = isRecord(body) && isRecord(body.error) ? body.error.message : undefined
    throw new Error(typeof message === 'string' && message ? message : failed)
  }
  const read = schema.safeParse(body)
  if (!read.success) throw new Error(unreadable)
  return read.data
}
