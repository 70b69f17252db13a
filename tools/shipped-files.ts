import { readdirSync, readFileSync, statSync } from 'node:fs'
import { join } from 'node:path'
import type { Plugin } from 'vite'

/** What packages load while they run: where each package has it, by where the pages ask for it. */
const FOLDERS: Readonly<Record<string, string>> = {
  'pdf/cmaps': 'pdfjs-dist/cmaps',
  'pdf/standard_fonts': 'pdfjs-dist/standard_fonts',
  'pdf/wasm': 'pdfjs-dist/wasm',
  'pdf/iccs': 'pdfjs-dist/iccs',
}
const FILES: Readonly<Record<string, string>> = {
  'emojibase/en/data.json': 'emojibase-data/en/data.json',
  'emojibase/en/messages.json': 'emojibase-data/en/messages.json',
}

/** Puts files of packages beside the pages, under names that stay. `shippedFile` knows their address. */
export function shippedFiles(): Plugin {
  const files = new Map(Object.entries(FILES).map(([path, file]) => [path, join('node_modules', file)]))
  for (const [path, name] of Object.entries(FOLDERS)) {
    const folder = join('node_modules', name)
    for (const file of readdirSync(folder)) {
      if (statSync(join(folder, file)).isFile()) files.set(`${path}/${file}`, join(folder, file))
    }
  }
  return {
    name: 'shipped-files',
    configureServer(server) {
      server.middlewares.use((request, response, next) => {
        const file = files.get(request.url?.replace(/^\/|\?.*$/g, '') ?? '')
        if (!file) return next()
        if (file.endsWith('.json')) response.setHeader('content-type', 'application/json')
        response.end(readFileSync(file))
      })
    },
    generateBundle() {
      for (const [fileName, file] of files) this.emitFile({ type: 'asset', fileName, source: readFileSync(file) })
    },
  }
}
