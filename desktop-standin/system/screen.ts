import { EventEmitter } from 'node:events'
import { strict } from '../strict.ts'

type Offered = 'getAllDisplays' | 'getDisplayMatching' | 'getPrimaryDisplay'
type Display = Pick<Electron.Display, 'bounds' | 'id' | 'scaleFactor' | 'size' | 'workArea' | 'workAreaSize'>

class Screen extends EventEmitter implements Record<Offered, unknown> {
  #displays: readonly Display[] = [display(1, { x: 0, y: 0, width: 1600, height: 1000 })]

  getAllDisplays = () => [...this.#displays]
  getPrimaryDisplay = () => this.#displays[0] ?? NONE

  /** The one that shows most of the rectangle. */
  getDisplayMatching(rectangle: Electron.Rectangle) {
    const [best] = this.#displays.toSorted((a, b) => common(b.bounds, rectangle) - common(a.bounds, rectangle))
    return best ?? NONE
  }

  /** The person plugs displays in or out. */
  connect(areas: readonly Electron.Rectangle[]) {
    const before = this.#displays
    this.#displays = areas.map((area, index) => display(index + 1, area))
    for (const gone of before.slice(areas.length)) this.emit('display-removed', {}, gone)
    for (const [index, now] of this.#displays.entries()) {
      if (before[index]) this.emit('display-metrics-changed', {}, now, ['bounds', 'workArea'])
      else this.emit('display-added', {}, now)
    }
  }
}
strict('screen', Screen.prototype)

function display(id: number, bounds: Electron.Rectangle): Display {
  const { width, height } = bounds
  const size = { width, height }
  return { id, bounds, workArea: bounds, size, workAreaSize: size, scaleFactor: 1 }
}

const NONE = display(0, { x: 0, y: 0, width: 0, height: 0 })

function common(a: Electron.Rectangle, b: Electron.Rectangle): number {
  const width = Math.min(a.x + a.width, b.x + b.width) - Math.max(a.x, b.x)
  const height = Math.min(a.y + a.height, b.y + b.height) - Math.max(a.y, b.y)
  return Math.max(0, width) * Math.max(0, height)
}

export const screen = new Screen()
