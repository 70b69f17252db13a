/** What a bot asks of the page. Its input is JSON, as the tools of agents take it. */
export type ScreenCall = {
  readonly id: string
  /** The bot's name. */
  readonly bot: string
  readonly call: 'read' | 'act' | 'suggest'
  readonly input: string
}

let running: ScreenCall | undefined

export const runningCall = (): ScreenCall | undefined => running
export const isActCallRunning = (): boolean => running?.call === 'act'
/** How the bot is called whose call is running. */
export const currentBot = (): string => running?.bot ?? 'A bot'

export async function whileRunning<T>(call: ScreenCall, work: () => Promise<T>): Promise<T> {
  running = call
  try {
    return await work()
  } finally {
    running = undefined
  }
}
