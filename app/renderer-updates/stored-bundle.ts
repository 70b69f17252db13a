import { readFile, rm } from 'node:fs/promises'
import { join } from 'node:path'
import { z } from '#core/zod.ts'
import { parseJson } from '#src/lib/parse-json.ts'
import { rendererManifestSchema } from './manifest.ts'
import { writeAtomic } from './write-atomic.ts'

const activeStateSchema = z.object({
  channel: z.enum(['release', 'latest']),
  manifest: rendererManifestSchema,
  /** The bundle has loaded and stayed up. */
  healthy: z.boolean().optional(),
})

const badIdsSchema = z.array(z.string().min(1)).max(50)

/** The page bundle that is shown in place of the shipped pages. */
export type ActiveState = Readonly<z.output<typeof activeStateSchema>>

/** What the application remembers of its page bundles from one start to the next. */
export function storedBundle(folder: string) {
  const activeFile = join(folder, 'active.json')
  const badFile = join(folder, 'bad.json')

  return {
    /** A file that says nothing usable is deleted. */
    async readActive(): Promise<ActiveState | undefined> {
      const text = await readFile(activeFile, 'utf8').catch(() => undefined)
      if (text === undefined) return undefined
      const stored = activeStateSchema.safeParse(parseJson(text))
      if (!stored.success) await rm(activeFile, { force: true })
      return stored.data
    },

    /** Nothing stands for the shipped pages. */
    writeActive: (active: ActiveState | undefined): Promise<void> =>
      active ? writeAtomic(activeFile, JSON.stringify(active)) : rm(activeFile, { force: true }),

    /** The bundles that were rolled back, oldest first. */
    async readBadIds(): Promise<readonly string[]> {
      const text = await readFile(badFile, 'utf8').catch(() => '')
      return badIdsSchema.safeParse(parseJson(text)).data ?? []
    },

    writeBadIds: (ids: readonly string[]): Promise<void> => writeAtomic(badFile, JSON.stringify(ids)),
  }
}
