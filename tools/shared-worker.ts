import { afterAll, vi } from 'vitest'

// Files that run in one worker share its globals: none may leave a stub to the next.
afterAll(() => {
  vi.unstubAllGlobals()
  vi.unstubAllEnvs()
  vi.restoreAllMocks()
  vi.useRealTimers()
})
