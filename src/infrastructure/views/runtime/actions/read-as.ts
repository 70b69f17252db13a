import type { z } from '#core/zod.ts'

/** Reads what a surface has sent, or says in a sentence why it can't. */
export function readAs<Schema extends z.ZodType>(schema: Schema, value: unknown): z.output<Schema> {
  const { success, data, error } = schema.safeParse(value)
  if (success) return data
  const { path = [], message = '' } = error.issues[0] ?? {}
  throw new Error(`This input can’t be sent. ${path.length > 0 ? `${path.join('.')}: ` : ''}${message}`)
}
