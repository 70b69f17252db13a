import { isOnWeb } from '#src/navigation/app-links.ts'

/** The desktop application's pages keep the path behind a #. */
export const historyMode = (page: Parameters<typeof isOnWeb>[0]) =>
  isOnWeb(page) ? ({ mode: 'browser', basepath: '/web' } as const) : ({ mode: 'hash' } as const)
