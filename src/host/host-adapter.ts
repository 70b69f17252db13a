import type { Answer } from '#bridge/host.ts'
import type { ShellState } from '#bridge/shell-state.ts'
import { settingsAdapter } from './preferences/settings-adapter.ts'
import { bridge, fire } from './bridge.ts'
import { downloadInfrastructureFile } from './download-infrastructure-file.ts'
import { commands } from './host-commands.ts'

/** What the desktop application offers the screens. */
export type HostAdapter = typeof hostAdapter

export const hostAdapter = {
  prefs: settingsAdapter,
  onCommand: commands.onCommand,
  downloadInfrastructureFile,

  account: {
    /** Null when nobody is signed in; undefined when the backend can't tell. */
    me: async () => valueOf(await bridge.account.me()),
    signOutEverywhere: async () => (await bridge.account.signOutEverywhere()).ok,
  },

  /** Whether keys can be heard while they are held. */
  keysStatus: async () => valueOf(await bridge.app.keysStatus()),
  askKeyPermission: () => fire(bridge.app.askKeyPermission()),

  /** Whether the system lets the application record the screen. */
  async screenAccess(): Promise<string> {
    const answer = await bridge.app.screenAccess().catch(() => undefined)
    return (answer && valueOf(answer)) ?? 'unknown'
  },

  /** How long ago the person last touched the computer. */
  async idleMs(): Promise<number> {
    const answer = await bridge.app.idleMs()
    if (!answer.ok) throw new Error('idleMs failed')
    return answer.value
  },

  setPath: (path: string) => fire(bridge.shell.setPath(path)),
  setVoice: (voice: ShellState['voice']) => fire(bridge.shell.setVoice(voice)),
  setRings: (rings: ShellState['rings']) => fire(bridge.shell.setRings(rings)),
  setActivity: (activity: ShellState['activity']) => fire(bridge.shell.setActivity(activity)),
}

const valueOf = <Value>(answer: Answer<Value>): Value | undefined => (answer.ok ? answer.value : undefined)
