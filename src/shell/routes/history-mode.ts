/** In a browser the backend serves the page under /web. The desktop application's pages keep the path behind a #. */
export function historyMode({ protocol, pathname }: Pick<Location, 'protocol' | 'pathname'>) {
  const isOnWeb = /^https?:$/.test(protocol) && /^\/web(\/|$)/.test(pathname)
  return isOnWeb ? ({ mode: 'browser', basepath: '/web' } as const) : ({ mode: 'hash' } as const)
}
