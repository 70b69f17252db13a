/** Fill the local records of a place ahead of its screen. They always finish, also when a read fails. */
export type Warmers = {
  readonly warmServer: (serverId: string) => Promise<void>
  readonly warmChannel: (serverId: string, channelId: string) => Promise<void>
  readonly warmDm: (dmId: string) => Promise<void>
  readonly warmCards: (serverId: string) => Promise<void>
  readonly warmChanges: (serverId: string) => Promise<void>
  readonly warmHealth: (serverId: string) => Promise<void>
}

/** What every route's loader is given. */
export type RouterContext = Warmers & {
  /** There are records only while somebody is signed in. */
  readonly connectWarmers: (warmers: Warmers | null) => void
}

/** The router's warmers: those given here, else the connected ones, else none. */
export function routerWarmers(given: Partial<Warmers> = {}): RouterContext {
  let connected: Warmers | null = null
  const warmer =
    (name: keyof Warmers) =>
    async (first: string, second = '') =>
      (given[name] ?? connected?.[name])?.(first, second)
  return {
    warmServer: warmer('warmServer'),
    warmChannel: warmer('warmChannel'),
    warmDm: warmer('warmDm'),
    warmCards: warmer('warmCards'),
    warmChanges: warmer('warmChanges'),
    warmHealth: warmer('warmHealth'),
    connectWarmers: warmers => void (connected = warmers),
  }
}
