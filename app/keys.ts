import type { Command } from '#bridge/command.ts'
import type { Settings } from '#bridge/settings.ts'
import type { HeldKeys } from './runtime/keys.ts'

type VoiceKey = { readonly type: 'push-to-talk' | 'push-to-mute'; readonly accelerator: string }

/** The keys that work for as long as they are held in a voice call. */
export const voiceKeysOf = ({ pushToTalkShortcut, pushToMuteShortcut }: Settings): VoiceKey[] => [
  ...(pushToTalkShortcut ? [{ type: 'push-to-talk', accelerator: pushToTalkShortcut } as const] : []),
  ...(pushToMuteShortcut ? [{ type: 'push-to-mute', accelerator: pushToMuteShortcut } as const] : []),
]

/** Gives the function that watches these keys in place of the last ones, and tells when they go down and up. */
export function createVoiceKeys(keys: HeldKeys, send: (command: Command) => void) {
  let bindings: readonly { dispose(): void }[] = []

  function hold({ type, accelerator }: VoiceKey) {
    const handlers = { down: () => send({ type, down: true }), up: () => send({ type, down: false }) }
    try {
      return [keys.hold(accelerator, handlers)]
    } catch {
      console.warn(`[harborloom] ${accelerator} isn't a key push to talk can hold`)
      return []
    }
  }

  return function holdKeys(wanted: readonly VoiceKey[]): void {
    // A key that is down is told as let go before the next ones are watched.
    for (const binding of bindings) binding.dispose()
    bindings = wanted.flatMap(hold)
  }
}
