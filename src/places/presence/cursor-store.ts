import { createListeners, type Stop } from '#src/lib/listeners.ts'
import type { CursorFeed, CursorSample } from './cursor-feed.ts'

export type LiveCursor = {
  readonly id: string
  readonly name: string
  readonly bot: boolean
  /** The last ones, oldest first. They change without news of it. */
  readonly samples: CursorSample[]
}

const MAX_SAMPLES = 8

/** The cursors of a feed, while somebody watches them. It tells only who is there, not how they move. */
export function cursorStore(feed: CursorFeed) {
  const watchers = createListeners()
  let cursors: readonly LiveCursor[] = []
  let stop: Stop | undefined
  const show = (next: readonly LiveCursor[]) => {
    cursors = next
    watchers.tell()
  }

  const follow = () =>
    feed.subscribe(event => {
      const { id } = event
      const known = cursors.find(cursor => cursor.id === id)
      if ('away' in event) {
        if (known) show(cursors.filter(cursor => cursor !== known))
        return
      }
      const { name, bot } = event
      if (!known) return show([...cursors, { id, name, bot, samples: [event] }])
      known.samples.push(event)
      if (known.samples.length > MAX_SAMPLES) known.samples.shift()
      if (known.name !== name || known.bot !== bot) {
        show(cursors.map(cursor => (cursor === known ? { ...known, name, bot } : cursor)))
      }
    })

  return {
    read: () => cursors,
    subscribe: (watcher: () => void): Stop => {
      const stopWatching = watchers.add(watcher)
      stop ??= follow()
      return () => {
        stopWatching()
        if (watchers.count() > 0) return
        stop?.()
        stop = undefined
        cursors = []
      }
    },
  }
}

/** Where a cursor was at a time: drawn a little late, it moves evenly between what was heard of it. */
export function interpolateCursor(samples: readonly CursorSample[], time: number): Pick<CursorSample, 'x' | 'y'> {
  const last = samples.at(-1)
  if (!last) throw new Error('A cursor needs at least one sample')
  if (time >= last.at) return last
  const index = samples.findLastIndex(({ at }) => at <= time)
  const [from, to] = [samples[index], samples[index + 1]]
  if (!from || !to) return samples[0] ?? last
  if (to.at === from.at) return to
  const share = (time - from.at) / (to.at - from.at)
  return { x: from.x + (to.x - from.x) * share, y: from.y + (to.y - from.y) * share }
}

const COLORS = [
  'oklch(50% 0.134 242.749)',
  'oklch(50.8% 0.118 165.612)',
  'oklch(55.5% 0.163 48.998)',
  'oklch(51.4% 0.222 16.935)',
  'oklch(49.1% 0.27 292.581)',
  'oklch(51.1% 0.096 186.391)',
  'oklch(55.3% 0.195 38.402)',
  'oklch(51.8% 0.253 323.949)',
] as const

export function cursorColor(id: string): string {
  let hash = 7
  for (const character of id) hash = (Math.imul(hash, 31) + character.charCodeAt(0)) >>> 0
  return COLORS[hash % COLORS.length] ?? COLORS[0]
}
