import type { Change, MakeChange } from '../server/change.ts'
import type { Store } from '../server/store.ts'

/** What happens after a pause. Answering false ends the play. */
export type Step = { readonly afterMs: number; readonly run: (change: Change) => unknown }

type Playing = { readonly play: string; readonly input: unknown; readonly step: number; readonly since: number }

/** A timer stands still while the computer sleeps, so none waits for longer. */
const MAX_TIMER_MS = 60_000
/** So long after the disk was full, the steps are tried again. */
const FULL_MS = 10_000

const TABLE = 'plays'
const playing = (store: Store) => store.table<Playing>(TABLE)

type IsHeld<Input> = (store: Store, input: Input) => boolean
type Play = { readonly steps: (input: never) => readonly Step[]; readonly isHeld: IsHeld<never> | undefined }
const plays = new Map<string, Play>()

/** So long after somebody lets a held play go on, it does. */
const HELD_MS = 500

/**
 * What somebody else would do over time: a bot that answers, a build, a payment. Each step is a change of its own. The
 * steps follow from the input alone, so that a play goes on where it was when the backend starts again.
 *
 *     const build = definePlay('build', ({ id }: { id: string }) => [
 *       { afterMs: 500, run: change => set(change, id, 'building') },
 *       { afterMs: 3000, run: change => set(change, id, 'ready') },
 *     ])
 *     const set = (change: Change, id: string, state: Output['state']) => {
 *       const known = outputs.rows(change.store).get(id)
 *       return known ? outputs.change(change, known, { state }, 'updated') : false
 *     }
 *
 * In a command `build.begin(context, id, { id })` begins it, or begins it anew, and `build.end(context, id)` ends it.
 * It stands still for as long as `isHeld` says so.
 */
export function definePlay<Input>(name: string, steps: (input: Input) => readonly Step[], isHeld?: IsHeld<Input>) {
  if (plays.has(name)) throw new Error(`There are two plays "${name}"`)
  plays.set(name, { steps, isHeld })
  return {
    begin({ store }: Change, id: string, input: Input) {
      playing(store).put(`${name} ${id}`, { play: name, input, step: 0, since: Date.now() })
    },
    end: ({ store }: Change, id: string) => playing(store).remove(`${name} ${id}`),
    isOn: (store: Store, id: string) => playing(store).get(`${name} ${id}`) !== undefined,
  }
}

/**
 * Runs the steps when their time has come. Answers the function that ends it; what is left goes on at the next start.
 * With a pace of 0.1 pauses last a tenth.
 */
export function runPlays(store: Store, change: MakeChange, pace = 1): () => void {
  let timer: NodeJS.Timeout | undefined

  const stepOf = ({ play, input, step }: Playing) => plays.get(play)?.steps(input as never)[step]
  const isHeld = ({ play, input }: Playing) => plays.get(play)?.isHeld?.(store, input as never) ?? false

  function dueAt(known: Playing): number {
    const due = known.since + (stepOf(known)?.afterMs ?? 0) * pace
    return due <= Date.now() && isHeld(known) ? Date.now() + HELD_MS : due
  }

  function runDue() {
    let leastMs = 0
    try {
      for (const [key, known] of playing(store).entries()) if (dueAt(known) <= Date.now()) runStep(key, known)
    } catch (error) {
      console.error('The plays wait until they can be kept:', error)
      leastMs = FULL_MS
    }
    wait(leastMs)
  }

  function runStep(key: string, known: Playing) {
    try {
      change(context => {
        const isOver = stepOf(known)?.run(context) === false
        // The step itself may have ended its play, or begun it anew.
        if (playing(store).get(key) !== known) return
        const next = { ...known, step: known.step + 1, since: Date.now() }
        if (isOver || !stepOf(next)) playing(store).remove(key)
        else playing(store).put(key, next)
      })
    } catch (error) {
      if (error instanceof Error && 'code' in error && error.code === 'ENOSPC') throw error
      console.error(`The play ${key} failed:`, error)
      change(() => playing(store).remove(key))
    }
  }

  function wait(leastMs = 0) {
    clearTimeout(timer)
    let next = Infinity
    for (const known of playing(store).values()) next = Math.min(next, dueAt(known))
    if (next < Infinity) timer = setTimeout(runDue, Math.min(Math.max(leastMs, next - Date.now()), MAX_TIMER_MS))
  }

  const stopWatching = store.onWrite(TABLE, () => wait())
  wait()
  return () => {
    stopWatching()
    clearTimeout(timer)
  }
}
