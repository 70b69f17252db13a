import { join } from 'node:path'
import type { Plugin } from 'vite'

/**
 * What a start loads, one file after the other: many small files would cost more than their bytes. A stage holds all
 * that its modules import, as far as no earlier one does. Everything else stands in files of its own.
 */
const STAGES = {
  start: ['main/start.tsx'],
  workspace: ['workspace-layout', 'channel-screen', 'server-home', 'dm-home'].map(
    name => `shell/workspace/${name}.tsx`,
  ),
  conversation: ['conversation-screen', 'screen-contexts'].map(name => `shell/workspace/${name}.tsx`),
}

type Modules = { getModuleInfo(id: string): { readonly importedIds: readonly string[] } | null }

/** Names the file for a module; null leaves that to the bundler. */
export function pageStages(root: string) {
  let stages: ReadonlyMap<string, string> | undefined
  return (id: string, modules: Modules): string | null => (stages ??= readStages(root, modules)).get(id) ?? null
}

function readStages(root: string, modules: Modules): ReadonlyMap<string, string> {
  const stages = new Map<string, string>()
  for (const [stage, files] of Object.entries(STAGES)) {
    const next = files.map(file => join(root, file))
    for (const id of next) {
      if (stages.has(id)) continue
      const module = modules.getModuleInfo(id)
      if (!module) throw new Error(`The stage "${stage}" names ${id}, which no page loads`)
      stages.set(id, stage)
      next.push(...module.importedIds)
    }
  }
  return stages
}

/** Lets the browser fetch and compile the later stages while the first one runs. */
export const fetchStagesEarly = (): Plugin => ({
  name: 'fetch-stages-early',
  transformIndexHtml: {
    order: 'post',
    handler(_, { bundle = {} }) {
      const files = Object.values(bundle)
      return (['workspace', 'conversation'] as const).flatMap(stage => {
        const file = files.find(chunk => chunk.type === 'chunk' && chunk.name === stage)
        if (!file) return []
        const fetchpriority = stage === 'workspace' ? 'high' : 'low'
        const attrs = { rel: 'modulepreload', crossorigin: true, fetchpriority, href: `../${file.fileName}` }
        return { tag: 'link', attrs, injectTo: 'head' as const }
      })
    },
  },
})
