import type { ConnectorRowData } from '../connector-source.ts'

const ASK_AGAIN_MS = 2_500
/** Three minutes. */
const MAX_TRIES = 72

/** Watches whether somebody finishes a sign-in in the browser. Gives the function that ends it early. */
export function waitForSignIn(
  name: string,
  readRows: () => Promise<readonly ConnectorRowData[]>,
  onEnd: () => void,
): () => void {
  let tries = 0
  let isOver = false
  let timer = setTimeout(() => void ask(), ASK_AGAIN_MS)

  async function ask() {
    tries++
    const rows = await readRows().catch(() => [])
    if (isOver) return
    const status = rows.find(row => row.name === name)?.status
    const isDecided = status === undefined || status === 'ready' || status === 'failed'
    if (isDecided || tries === MAX_TRIES) onEnd()
    else timer = setTimeout(() => void ask(), ASK_AGAIN_MS)
  }
  return () => {
    isOver = true
    clearTimeout(timer)
  }
}
