import { EventEmitter } from 'node:events'
import { existsSync } from 'node:fs'
import { desktop } from '../desktop.ts'
import { strictClass } from '../strict.ts'
import type { Menu } from './menu.ts'

type Offered = 'destroy' | 'isDestroyed' | 'setContextMenu' | 'setTitle' | 'setToolTip'

export class Tray extends EventEmitter implements Pick<Electron.Tray, Offered> {
  readonly icon: string
  toolTip = ''
  title = ''
  menu: Menu | null = null

  constructor(icon: string) {
    super()
    if (!existsSync(icon)) throw new Error(`Failed to load image from path '${icon}'`)
    this.icon = icon
    desktop.tray = this
  }

  setToolTip(toolTip: string) {
    this.toolTip = toolTip
  }

  setTitle(title: string) {
    this.title = title
  }

  setContextMenu(menu: Electron.Menu | null) {
    this.menu = menu as unknown as Menu | null
  }

  isDestroyed = () => desktop.tray !== this

  destroy() {
    if (!this.isDestroyed()) desktop.tray = undefined
  }
}
strictClass(Tray)
