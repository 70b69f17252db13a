import { z } from '#core/zod.ts'
import { dateTime } from '#modules/fields.ts'
import { saveBlob } from '#src/lib/save-blob.ts'

const text = z.string()
const texts = z.array(text)

const Repeat = z.object({
  every: text,
  time: text,
  timeZone: text,
  date: text.optional(),
  weekday: z.number().optional(),
  intervalMinutes: z.number().optional(),
  cron: text.optional(),
})

/** A project as a file. Of secrets it has only the names. */
export type ProjectExport = z.output<typeof ProjectExport>
export const ProjectExport = z.object({
  schemaVersion: z.literal(1),
  exportedAt: dateTime,
  project: z.object({
    id: text,
    name: text,
    slug: text,
    state: z.enum(['active', 'archived']),
    createdAt: dateTime,
    updatedAt: dateTime,
  }),
  instructions: z.array(z.object({ title: text, text, position: z.number() })),
  memory: z.array(z.object({ name: text, description: text, type: text, text, updatedAt: dateTime })),
  triggers: z.array(
    z.object({
      kind: text,
      name: text.optional(),
      what: text,
      state: text,
      postsIn: text.optional(),
      target: z.object({ kind: text, id: text }).optional(),
      source: z.object({ kind: text, key: text }).optional(),
      repeat: Repeat.optional(),
    }),
  ),
  cards: z.array(
    z.object({
      id: text,
      title: text,
      intent: text,
      body: text,
      state: text,
      tags: texts,
      createdAt: dateTime,
      updatedAt: dateTime,
    }),
  ),
  environments: z.array(
    z.object({
      name: text,
      setup: text,
      packages: texts,
      variables: z.record(text, text),
      secrets: texts,
      allow: texts.optional(),
      hostSecrets: z.array(z.object({ name: text, hosts: texts, header: text, prefix: text })).optional(),
    }),
  ),
  models: z.array(
    z.object({
      step: z.enum(['write', 'coordinator']),
      model: text,
      effort: z.enum(['low', 'medium', 'high']).optional(),
    }),
  ),
})

export function projectExportFileName(name: string): string {
  const words = name.toLowerCase().match(/[a-z0-9]+/g)
  return `${words?.join('-') ?? 'project'}-export.json`
}

/** Saves a value as a file. */
export function downloadJsonFile(fileName: string, value: unknown): void {
  const file = new Blob([`${JSON.stringify(value, null, 2)}\n`], { type: 'application/json' })
  saveBlob(file, fileName)
}
