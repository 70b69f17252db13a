import { discordActivity, type Activity } from './discord-presence/activity-payload.ts'
import { connectToDiscord, type DiscordConnection } from './discord-presence/discord-connection.ts'

/** Discord takes no more than five changes in twenty seconds. */
const MIN_GAP_MS = 4000
const RETRY_MS = 60_000

/** The application as Discord knows it. Whoever builds a release names it. */
export const DISCORD_CLIENT_ID: string | undefined = import.meta.env.VITE_DISCORD_CLIENT_ID

type Setup = {
  /** Without one, nothing is shown. */
  readonly clientId: string | undefined
  readonly backend: string
  /** An address where others can join the server; nothing when there is none. */
  readonly inviteFor: (serverId: string) => Promise<string | undefined>
}

/** Shows in the person's Discord profile what they do here, while Discord runs on the same computer. */
export function createDiscordPresence({ clientId, backend, inviteFor }: Setup) {
  const site = { download: `${backend}/download` }
  let wanted: Activity | null = null
  /** What Discord was told last; undefined when that isn't known. */
  let sent: string | undefined
  let connection: DiscordConnection | undefined
  let connecting = false
  /** Not by the clock, which may be set back by hours. */
  let lastPush = -MIN_GAP_MS
  let pushTimer: ReturnType<typeof setTimeout> | undefined
  let retryTimer: ReturnType<typeof setTimeout> | undefined

  async function connect() {
    if (!clientId || connecting || connection) return
    connecting = true
    try {
      connection = await connectToDiscord(clientId, disconnected)
      sent = undefined
      schedulePush()
    } catch {
      disconnected() // Discord doesn't run, which is no failure of ours
    } finally {
      connecting = false
    }
  }

  function disconnected() {
    connection = undefined
    clearTimeout(retryTimer)
    if (wanted) retryTimer = setTimeout(() => void connect(), RETRY_MS)
  }

  function schedulePush() {
    clearTimeout(pushTimer)
    pushTimer = setTimeout(() => void push(), Math.max(0, lastPush + MIN_GAP_MS - performance.now()))
  }

  async function push() {
    const activity = wanted
    const wish = JSON.stringify(activity)
    if (!connection || wish === sent) return
    sent = wish
    lastPush = performance.now()
    try {
      const invite = activity?.serverId ? await inviteFor(activity.serverId) : undefined
      if (JSON.stringify(wanted) !== wish) {
        sent = undefined
        return schedulePush()
      }
      await connection?.setActivity(activity && discordActivity({ ...activity, invite }, site))
    } catch (error) {
      sent = undefined
      // After a lost connection all is told anew.
      if (connection) console.warn('[discord] could not set activity', error)
    }
  }

  return {
    /** Null shows nothing. Without `invite` nobody can join from there. */
    showOnDiscord(activity: Activity | null, invite: boolean): void {
      wanted = activity && !invite ? { ...activity, serverId: undefined } : activity
      if (connection) schedulePush()
      else if (wanted) void connect()
    },

    stop(): void {
      wanted = null
      connection?.close()
      clearTimeout(pushTimer)
      clearTimeout(retryTimer)
    },
  }
}
