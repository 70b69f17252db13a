import type { View } from '#src/records/view.ts'

const FRESH_MS = 5_000
const MAX_WAIT_MS = 4_000

type Warmed = Pick<View, 'getSnapshot' | 'refresh'>

/** When each view was read ahead last, by its key. */
export type WarmMemory = Map<string, number>

/** Reads a view ahead of its screen, unless it was read just now. */
export async function warmOnce(startedAt: WarmMemory, key: string, view: Warmed): Promise<void> {
  const now = Date.now()
  const hasFailed = view.getSnapshot().status === 'error'
  if (!hasFailed && now - (startedAt.get(key) ?? -Infinity) < FRESH_MS) return
  startedAt.set(key, now)
  const read = view.refresh().catch(() => void startedAt.delete(key))
  let timer: ReturnType<typeof setTimeout> | undefined
  const patience = new Promise<void>(resolve => {
    timer = setTimeout(resolve, MAX_WAIT_MS)
  })
  await Promise.race([read, patience])
  clearTimeout(timer)
}
