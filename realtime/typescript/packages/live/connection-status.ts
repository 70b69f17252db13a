import { safely } from '#src/lib/listeners.ts'

/** Tells whether every stream is connected, whenever that changes. A stream counts from its first attempt on. */
export function connectionStatus(onChange: (connected: boolean) => void) {
  const streams = new Map<string, boolean>()
  let reported: boolean | undefined

  const report = () => {
    if (streams.size === 0) return
    const connected = !Array.from(streams.values()).includes(false)
    if (connected === reported) return
    reported = connected
    safely(() => onChange(connected))
  }

  return {
    set(path: string, connected: boolean) {
      if (streams.get(path) === connected) return
      streams.set(path, connected)
      report()
    },
    forget(path: string) {
      if (streams.delete(path)) report()
    },
    reset() {
      streams.clear()
      reported = undefined
    },
  }
}
