import { readable } from './failure.ts'

/** Runs one step of a command and says how long it took. A step that fails ends the command. */
export async function stage(name: string, work: () => unknown): Promise<void> {
  const begin = performance.now()
  try {
    await work()
  } catch (error) {
    const reason = readable(error)
    console.error(`${name} failed: ${reason instanceof Error ? reason.message : String(reason)}`)
    process.exit(1)
  }
  console.log(`${name.padEnd(36)}${((performance.now() - begin) / 1000).toFixed(1)} s`)
}
