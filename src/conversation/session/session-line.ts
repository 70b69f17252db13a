import { validateNow } from '#core/schema.ts'
import { z } from '#core/zod.ts'
import { textFile } from '#src/host/drafts/text-file.ts'

const text = z.string().optional()

/** One thing that a working session writes down. */
export type SessionLine = z.output<typeof SessionLine>
const SessionLine = z.object({
  type: z.string(),
  at: z.string(),
  text,
  by: text.describe('Who wrote a message'),
  messageId: text,
  stepId: text,
  runId: text,
  status: text,
  tool: text.describe('As `module.command`'),
  ok: z.boolean().optional().describe('Absent counts as worked'),
  error: text,
  files: z.array(textFile).optional(),
})

/** Nothing for what isn't a line. */
export function readSessionLine(item: unknown): SessionLine | undefined {
  const read = validateNow(SessionLine, item)
  return read.ok ? read.value : undefined
}
