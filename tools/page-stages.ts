import { realpathSync } from 'node:fs'
import { join, sep } from 'node:path'
import type { Plugin } from 'vite'

/**
 * What a start loads, one file after the other: many small files would cost more than their bytes. A stage holds all
 * that its modules need, as far as no earlier one does. Everything else stands in files of its own.
 */
const STAGES = {
  start: ['main/start.tsx'],
  workspace: ['workspace-layout', 'channel-screen', 'server-home', 'dm-home'].map(
    name => `shell/workspace/${name}.tsx`,
  ),
  conversation: ['conversation-screen', 'screen-contexts'].map(name => `shell/workspace/${name}.tsx`),
}

/** Tells the bundler which modules begin a stage. It knows best what they need: of a package, often just a part. */
export const pageStages = (root: string) =>
  Object.entries(STAGES).map(([name, files]) => {
    // Which fails for a file that has moved. The bundler writes `/` on Windows, too.
    const first = files.map(file => realpathSync(join(root, file)).replaceAll(sep, '/'))
    return { name, test: (id: string) => first.includes(id) }
  })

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
