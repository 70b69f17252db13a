import { useEffect, useEffectEvent } from 'react'
import type { Command } from '../../../shells/desktop/bridge/command.ts'

type HostEvents = { readonly command: Command }

/** Hears the events of the main process on a channel. */
export function useHostEvent<Channel extends keyof HostEvents>(
  channel: Channel,
  callback: (data: HostEvents[Channel]) => void,
): void {
  const hear = useEffectEvent(callback)
  useEffect(
    () => globalThis.quorvex?.on('event', (name, data) => name === channel && hear(data as HostEvents[Channel])),
    [channel],
  )
}
