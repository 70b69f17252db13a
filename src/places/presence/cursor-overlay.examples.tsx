import type { CursorFeed } from './cursor-feed.ts'
import { CursorOverlay } from './cursor-overlay.tsx'

const people = ['Mara', 'Tomás Okafor of the northern shore', 'Ana', 'Scout']

/** Everybody goes round in a circle of their own. */
const feed: CursorFeed = {
  subscribe(listener) {
    const move = () => {
      const at = performance.now()
      for (const [index, name] of people.entries()) {
        const angle = at / 2000 + index * 1.6
        const x = 0.2 + index * 0.2 + Math.cos(angle) * 0.1
        listener({ id: name, name, x, y: 0.5 + Math.sin(angle) * 0.3, at, bot: name === 'Scout' })
      }
    }
    const timer = setInterval(move, 50)
    move()
    return () => clearInterval(timer)
  },
}

export const examples = {
  'over an area': (
    <div style={{ height: 260, position: 'relative' }}>
      <CursorOverlay feed={feed} />
    </div>
  ),
}
