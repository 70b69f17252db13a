import type { Answer, Routes } from './endpoint.ts'
import { fileOf } from './files.ts'

const DAY_S = 86_400

/** The built pages at `/web`, for an ordinary browser. Addresses of screens get the start page. */
export function pageRoutes(folder: string): Routes {
  const start = async (): Promise<Answer> => {
    const page = await fileOf(folder, 'main/index.html')
    // The pages name their files relatively, and a screen's address has several levels.
    return { ...page, body: String(page.body).replace('<head>', '<head><base href="/web/main/">') }
  }
  return {
    'GET /web': start,
    async 'GET /web/*'({ url }) {
      const path = url.pathname.slice('/web/'.length)
      if (!/\.\w+$/.test(path)) return start()
      const file = await fileOf(folder, path)
      // Built files carry a hash of their content in their names.
      return { ...file, headers: { ...file.headers, 'cache-control': `max-age=${DAY_S}` } }
    },
  }
}
