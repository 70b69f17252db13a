import { isDeepStrictEqual } from 'node:util'
import { app, globalShortcut, nativeTheme } from 'electron'
import type { Settings } from '#bridge/settings.ts'
import type { Ring, ShellState } from '#bridge/shell-state.ts'
import { send } from './desktop.ts'
import type { createDiscordPresence } from './discord-presence.ts'
import { callShortcutsOf, registerShortcuts } from './global-shortcuts.ts'
import { createVoiceKeys, voiceKeysOf } from './keys.ts'
import { setOpenAtLogin } from './open-at-login.ts'
import type { AppContext } from './stores/stores.ts'
import type { UpdateChannel } from './updates/update-notice.ts'

type Followers = {
  readonly setChannel: (channel: UpdateChannel) => void
  /** Another room is on screen. */
  readonly recount: () => void
  readonly tellRings: (rings: readonly Ring[]) => void
  readonly discord: Pick<ReturnType<typeof createDiscordPresence>, 'showOnDiscord'>
}

/** Lets the system around the windows follow the settings and the page. Gives the function that ends this. */
export function followStores(context: AppContext, { setChannel, recount, tellRings, discord }: Followers): () => void {
  const { stores, menu, keys } = context
  const holdKeys = createVoiceKeys(keys, command => send(context, command))

  /** Acts on what it picks now, and again whenever that has changed: the stores also hold drafts and the like. */
  function follow<Value>(pick: (settings: Settings, shell: ShellState) => Value, act: (value: Value) => void) {
    let last: Value | undefined
    const look = () => {
      const value = pick(stores.get('settings'), stores.get('shell'))
      if (isDeepStrictEqual(value, last)) return
      last = value
      act(value)
    }
    look()
    return [stores.subscribe('settings', look), stores.subscribe('shell', look)]
  }

  const stops = [
    follow(
      ({ theme }) => theme,
      theme => void (nativeTheme.themeSource = theme),
    ),
    follow(({ updateChannel }) => updateChannel, setChannel),
    follow(
      ({ openAtLogin }) => openAtLogin,
      openAtLogin => void (app.isPackaged && setOpenAtLogin(openAtLogin)),
    ),
    follow(callShortcutsOf, shortcuts => registerShortcuts(shortcuts, command => send(context, command))),
    follow((settings, { voice }) => (voice ? voiceKeysOf(settings) : []), holdKeys),
    follow((settings, { voice }) => [callShortcutsOf(settings), voice], menu.refresh),
    follow((_, { path, rings }) => ({ path, rings }), recount),
    follow((_, { rings }) => rings, tellRings),
    follow(
      ({ discordActivity, discordInvite }, { activity }) => ({
        activity: discordActivity ? activity : null,
        invite: discordInvite,
      }),
      ({ activity, invite }) => discord.showOnDiscord(activity, invite),
    ),
  ].flat()
  return () => {
    for (const stop of stops) stop()
    holdKeys([])
    globalShortcut.unregisterAll()
  }
}
